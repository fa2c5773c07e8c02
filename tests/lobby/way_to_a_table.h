/*
 * Gives a test its own LobbyWorld together with the means to delay, spoil or cut off the server's
 * side of a seat request. The server has to be prepared before the tap or link that sends the
 * request, since the helpers for this act on requests still to come. A held request is filled in
 * on the server's thread and answered from the test. At the end expectIdleInLobby compares the
 * screen, the game's own state and the server's record.
 */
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

    void followLink(const roles::DeepLinks::Link& link) {
        world.game().deepLinks().onDataFromDeepIntegrationReceived(link);
    }
    // A probability of 1 makes the fault certain instead of random, and no other kind is mixed in.
    void enableFault(practice::Fault kind) { world.gameServer().setFaultMode({.probability = 1, .faults = {kind}}); }
    // The server accepts the next seat request, but never sends a description of the table.
    void acceptWithoutTableInfo() { world.gameServer().answerOnce("jointable", ""); }
    // Waits for both sides, since the server can have a question before the game scene runs. A
    // failed ASSERT leaves only this helper; the calling test goes on.
    void goToAQuestion() {
        world.tap(kPlayButton);
        ASSERT_TRUE(world.runUntil([this] { return world.gameServer().currentQuestion() && isInGameScene(); }));
        world.run(1);
    }
    bool isInGameScene() { return world.game().screen().runningPlay() != nullptr; }
    bool isAtParty(const std::string& partyCode) {
        const YarvelGame* game = world.game().table().currentGame();
        // Holds only if the game and the server agree on the table, not just on the party code.
        return game && game->getPartyCode() == partyCode && game->getTableId() == world.gameServer().playerInfo().table;
    }
    void reconnectWithLink(const roles::DeepLinks::Link& link) {
        // Refusing connections first keeps the game from logging in again before the link has
        // arrived. They are accepted again before the network returns.
        world.xmppServer().refuseConnections();
        world.setNetwork(false);
        ASSERT_TRUE(world.runUntil([this] { return !world.game().me().isLoggedIn(); }));
        followLink(link);
        world.xmppServer().acceptConnections();
        world.setNetwork(true);
    }
    void acceptInvitation() {
        world.gameServer().triggerEvent(practice::ServerEvent::Invitation);
        world.run(1);
        world.tap("acceptbtn.png");
    }
    // Stores the next request with a given topic, so that the test can answer it later.
    struct HeldRequest {
        practice::Element request;
        std::atomic<practice::ClientConnection*> connection = nullptr;  // set after `request`, on the server's thread
        // Call it only once `connection` is set; before that the pointer is null.
        void answer(const std::string& query) { connection.load()->answer(request, query); }
    };
    std::shared_ptr<HeldRequest> holdNextRequest(const char* topic) {
        const auto held = std::make_shared<HeldRequest>();
        world.gameServer().interceptOnce(topic,
                                         [held](practice::ClientConnection& line, const practice::Element& request) {
                                             // Stored before the pointer: whoever sees a
                                             // connection can then rely on a complete request.
                                             held->request = request;
                                             held->connection = &line;
                                         });
        return held;
    }
    void tapWithoutConnection(const char* button) {
        world.run(0.5f);  // A new dialog ignores taps at first.
        world.gameServer().disconnect();
        ASSERT_TRUE(world.waitUntil([this] { return !world.game().me().isLoggedIn(); }));
        // Taps the stage directly while the line is down. The check after it makes sure that no
        // login slipped in.
        world.stage().tap(engine::TestStage::centerOf(*on_screen::find(button)));
        ASSERT_FALSE(world.game().me().isLoggedIn());
        world.run(3);
    }
    void pushWaitingTable(practice::ClientConnection& connection, const std::string& table) {
        connection.push(
            "<query xmlns='yarvel:iq:tableinfo'><type>public</type><tablestate>wait_for_players</tablestate></query>",
            table);
        world.run(3);
    }
    void expectIdleInLobby() {
        // Two seconds let a departure reach the server, whose record of the seat is checked last.
        world.run(2);
        EXPECT_TRUE(world.shows(kPlayButton));
        EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Message));
        EXPECT_EQ(world.game().table().currentGame(), nullptr);
        EXPECT_EQ(world.gameServer().playerInfo().table, "");
    }

    LobbyWorld world;
};
