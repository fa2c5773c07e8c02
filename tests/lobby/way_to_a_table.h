#pragma once

#include <atomic>

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/entry/deep_links.h"
#include "controller/overlays/dialogs.h"
#include "lobby_world.h"

// Tests seat requests, from the request until the table is shown, and the events that can interrupt them.
class WayToATable : public testing::Test {
protected:
    static constexpr char kLateTable[] = "late@game.quiz.example";
    static constexpr char kPartyTable[] = "party@game.quiz.example";

    void follow(const roles::DeepLinks::Link& link) {
        world.game().deepLinks().onDataFromDeepIntegrationReceived(link);
    }
    void expectRudeness(practice::Rudeness kind) { world.house().setMood({.rudeness = 1, .kinds = {kind}}); }
    // The server accepts the next seat request, but never sends a description of the table.
    void grantWithoutTable() { world.house().answerOnce("jointable", ""); }
    void goToAQuestion() {
        world.tap(kPlayButton);
        ASSERT_TRUE(world.runUntil([this] { return world.house().question() && inPlay(); }));
        world.run(1);
    }
    bool inPlay() { return world.game().screen().runningPlay() != nullptr; }
    bool isIn(const std::string& party) {
        const YarvelGame* game = world.game().table().currentGame();
        return game && game->getPartyCode() == party && game->getTableId() == world.house().person().table;
    }
    void comeBackWith(const roles::DeepLinks::Link& link) {
        world.server().closeDoor();
        world.setNetwork(false);
        ASSERT_TRUE(world.runUntil([this] { return !world.game().me().isLoggedIn(); }));
        follow(link);
        world.server().openDoor();
        world.setNetwork(true);
    }
    void acceptInvitation() {
        world.house().send(practice::Surprise::Invitation);
        world.run(1);
        world.tap("acceptbtn.png");
    }
    // Stores the next request with a given topic, so that the test can answer it later.
    struct HeldRequest {
        practice::Element request;
        std::atomic<practice::Player*> line = nullptr;  // set after `request`, on the server's thread
        void answer(const std::string& query) { line.load()->answer(request, query); }
    };
    std::shared_ptr<HeldRequest> hold(const char* topic) {
        const auto held = std::make_shared<HeldRequest>();
        world.house().overrule(topic, [held](practice::Player& line, const practice::Element& request) {
            held->request = request;
            held->line = &line;
        });
        return held;
    }
    void cutLineAndTap(const char* button) {
        world.run(0.5f);  // A new dialog ignores taps at first.
        world.house().cutLine();
        ASSERT_TRUE(world.until([this] { return !world.game().me().isLoggedIn(); }));
        world.stage().tap(engine::Stage::middleOf(*sight::find(button)));
        ASSERT_FALSE(world.game().me().isLoggedIn());
        world.run(3);
    }
    void describeWaitingRoom(practice::Player& line, const std::string& table) {
        line.push(
            "<query xmlns='yarvel:iq:tableinfo'><type>public</type><tablestate>wait_for_players</tablestate></query>",
            table);
        world.run(3);
    }
    void expectAtRest() {
        world.run(2);
        EXPECT_TRUE(world.shows(kPlayButton));
        EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Message));
        EXPECT_EQ(world.game().table().currentGame(), nullptr);
        EXPECT_EQ(world.house().person().table, "");
    }

    LobbyWorld world;
};
