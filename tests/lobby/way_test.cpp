// The way to a table, from the request for a seat until the table is there, when something comes between.

#include <atomic>
#include <chrono>
#include <thread>

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/economy/store.h"
#include "controller/entry/deep_links.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/play/party.h"
#include "controller/social/head_to_head.h"
#include "lobby_world.h"
#include "protocol/game/tables.h"
#include "widgets/web/web_view_layer.h"
#include "world/tell.h"

namespace {

using practice::Rudeness;

class WayToATable : public testing::Test {
protected:
    static constexpr char kLateTable[] = "late@game.quiz.example";
    static constexpr char kPartyTable[] = "party@game.quiz.example";

    void follow(const roles::DeepLinks::Link& link) {
        world.game().deepLinks().onDataFromDeepIntegrationReceived(link);
    }
    void expectRudeness(Rudeness kind) { world.house().setMood({.rudeness = 1, .kinds = {kind}}); }
    // The reply to a join comes, and nothing after it.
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
    // Holds back the answer to the next such request.
    struct HeldRequest {
        practice::Element request;
        std::atomic<practice::Player*> line = nullptr;  // set last, on the server's thread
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
        world.run(0.5f);  // a dialog takes no tap at first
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

TEST_F(WayToATable, IsEndedByTheBackKeyWhenNoTableComes) {
    const std::function<void()> beginnings[] = {
        [this] { world.tap(kPlayButton); },
        [this] { world.game().party().createAPartyTable(); },
        [this] {
            follow({{"message", "1111"}});
        },
    };
    for (const auto& begin : beginnings) {
        grantWithoutTable();
        begin();
        world.run(5);
        ASSERT_TRUE(world.game().dialogs().findDialog(DialogSlot::Message));
        world.pressBack();
        expectAtRest();
    }
}

TEST_F(WayToATable, FromAResultIsEndedByQuittingWhenNoTableComes) {
    goToAQuestion();
    world.pressBack();
    world.tap("Yes");
    ASSERT_TRUE(world.waitFor("AGAIN", 40));
    grantWithoutTable();
    world.tap("AGAIN");
    world.run(5);
    world.pressBack();
    world.tap("Yes");
    world.run(1);
    expectAtRest();
}

TEST_F(WayToATable, IsEndedByTheBackKeyBeforeALateAnswerWhoseSeatIsGivenBack) {
    expectRudeness(Rudeness::AnswerLate);
    world.game().party().createAPartyTable();
    world.run(0.5f);
    world.pressBack();
    world.run(12);
    expectAtRest();
}

TEST_F(WayToATable, LeavingWithoutALineCountsAfterTheNextLogin) {
    world.house().shape({.slowest_answer = 3, .questions = 1, .kinds = {"text"}});
    world.goToParty("1111");
    world.pressBack();
    cutLineAndTap("Yes");
    expectAtRest();

    goToAQuestion();
    world.pressBack();
    cutLineAndTap("Yes");
    expectAtRest();

    goToAQuestion();
    ASSERT_TRUE(world.waitFor("home.png"));
    world.run(1);
    cutLineAndTap("home.png");
    expectAtRest();
}

TEST_F(WayToATable, ATableGivenUpOnIsNotTakenForTheNextOne) {
    const auto first = hold("jointable");
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([&] { return first->line != nullptr; }, 5));
    world.pressBack();
    const auto second = hold("jointable");
    world.game().party().sendPartyChallenge({"anna@quiz.test"});
    world.run(1);
    EXPECT_EQ(second->line, nullptr) << "two answers could be taken for each other";
    first->line.load()->answer(first->request, "<query xmlns='yarvel:iq:jointable'/>", kLateTable);
    first->line.load()->push("<query xmlns='yarvel:iq:tableinfo'><type>public</type></query>", kLateTable);
    ASSERT_TRUE(world.runUntil([&] { return second->line != nullptr; }, 5));
    EXPECT_EQ(world.game().table().currentGame(), nullptr);
    EXPECT_EQ(world.asked("invitefriend"), 0);
    second->line.load()->answer(second->request, "<query xmlns='yarvel:iq:jointable'/>", kPartyTable);
    describeWaitingRoom(*second->line, kPartyTable);
    EXPECT_TRUE(world.game().table().isCurrentTable(kPartyTable));
    EXPECT_EQ(world.asked("invitefriend"), 1);
}

// On a slow line it comes when the player has followed a link.
TEST_F(WayToATable, TheAnswerToPlayTakesNobodyOutOfTheirParty) {
    const auto play = hold("jointable");
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([&] { return play->line != nullptr; }, 5));
    follow({{"message", "1111"}});
    ASSERT_TRUE(world.runUntil([this] { return isIn("1111"); }));
    play->line.load()->answer(play->request, "<query xmlns='yarvel:iq:jointable'/>", kLateTable);
    describeWaitingRoom(*play->line, kLateTable);
    EXPECT_TRUE(isIn("1111"));
    EXPECT_TRUE(world.shows("FINDING FRIENDS"));
}

TEST_F(WayToATable, TheTableBeforeDoesNotTakeThePlayerBackFromAnInvitation) {
    world.goToMatchMaking();
    const std::string before = world.house().person().table;
    acceptInvitation();
    ASSERT_TRUE(world.runUntil([this] { return isIn("1111"); }));
    describeWaitingRoom(world.server().player(), before);
    EXPECT_TRUE(isIn("1111"));
    EXPECT_TRUE(world.shows("FINDING FRIENDS"));
}

TEST_F(WayToATable, TheTableThatAnInvitationCallsAwayFromMaySpeakOnceMore) {
    world.goToMatchMaking();
    const auto reply = hold("invitereply");
    acceptInvitation();
    ASSERT_TRUE(reply->line);
    describeWaitingRoom(*reply->line, world.house().person().table);
    world.say("tableupdate", tag("kill", ""));
    const std::string next = reply->request.attribute("to");
    reply->answer("<query xmlns='yarvel:iq:invitereply'><accept>yes</accept></query>");
    describeWaitingRoom(*reply->line, next);
    EXPECT_TRUE(world.game().table().isCurrentTable(next));
}

TEST_F(WayToATable, AskedForOnceMoreBeforeTheAnswerCostsOneSeat) {
    const auto play = hold("jointable");
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([&] { return play->line != nullptr; }, 5));
    world.pressBack();
    world.run(1);
    world.tap(kPlayButton);
    world.run(3);
    EXPECT_EQ(world.house().seatings().size(), 0u);
    play->line.load()->answer(play->request, "<query xmlns='yarvel:iq:jointable'/>", kLateTable);
    describeWaitingRoom(*play->line, kLateTable);
    EXPECT_TRUE(world.game().table().isCurrentTable(kLateTable));
    EXPECT_EQ(world.asked("leavetable"), 0);
}

// The server has taken it already, and will give it back or seat the player.
TEST_F(WayToATable, MayBeTakenAnewWithTheLastEnergy) {
    const auto play = hold("jointable");
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([&] { return play->line != nullptr; }, 5));
    world.house().setEnergy(0);
    world.pressBack();
    world.run(1);
    world.tap(kPlayButton);
    world.run(3);
    EXPECT_FALSE(world.game().panels().isPanelOpen(PanelKind::EnergyStore));
    play->line.load()->answer(play->request, "<query xmlns='yarvel:iq:jointable'/>", kLateTable);
    describeWaitingRoom(*play->line, kLateTable);
    EXPECT_TRUE(world.game().table().isCurrentTable(kLateTable));
}

TEST_F(WayToATable, IsOpenWhileTheServerRefusesToTellOfASeatBefore) {
    world.server().on("game:iq:activetable", [](practice::Player& line, const practice::Element& request) {
        line.refuse(request, "<query xmlns='game:iq:activetable'><error>Busy</error></query>");
    });
    world.restart();
    ASSERT_TRUE(world.waitFor(kPlayButton));
    world.run(5);
    world.tap(kPlayButton);
    EXPECT_TRUE(world.waitFor("FINDING PLAYERS", 5));
}

TEST_F(WayToATable, BackToTheFirstChoiceTakesUpItsAnswer) {
    const auto join = hold("jointable");
    for (const char* type : {"public", "party", "public"}) {
        world.game().joining().joinPublicTable(type, "");
        world.run(1);
    }
    ASSERT_TRUE(join->line);
    join->line.load()->answer(join->request, "<query xmlns='yarvel:iq:jointable'/>", kLateTable);
    describeWaitingRoom(*join->line, kLateTable);
    EXPECT_TRUE(world.game().table().isCurrentTable(kLateTable));
    EXPECT_EQ(world.asked("jointable") + world.asked("leavetable"), 1);
}

TEST_F(WayToATable, TheTableOnTheWayBackDoesNotEndTheWayToAnother) {
    world.goToParty("1111");
    const std::string before = world.house().person().table;
    const auto comeback = hold("joinactivetable");
    world.restart();
    ASSERT_TRUE(world.runUntil([&] { return comeback->line && world.shows(kPlayButton); }));
    const auto join = hold("jointable");
    world.game().joining().joinPublicTable("public", "");
    ASSERT_TRUE(world.runUntil([&] { return join->line != nullptr; }, 5));
    describeWaitingRoom(*join->line, before);
    join->line.load()->answer(join->request, "<query xmlns='yarvel:iq:jointable'/>", kLateTable);
    describeWaitingRoom(*join->line, kLateTable);
    EXPECT_TRUE(world.game().table().isCurrentTable(kLateTable));
    EXPECT_EQ(world.asked("leavetable"), 0);
}

TEST_F(WayToATable, ALinkAndAnInvitationToOnePartyDoNotCostItsSeat) {
    world.house().send(practice::Surprise::Invitation);
    world.run(1);
    const auto join = hold("jointable");
    world.game().joining().joinPublicTable("party", "1111");
    ASSERT_TRUE(world.runUntil([&] { return join->line != nullptr; }, 5));
    world.tap("acceptbtn.png");
    join->line.load()->answer(join->request, "<query xmlns='yarvel:iq:jointable'/>", kPartyTable);
    describeWaitingRoom(*join->line, kPartyTable);
    EXPECT_TRUE(world.game().table().isCurrentTable(kPartyTable));
    EXPECT_EQ(world.asked("invitereply") + world.asked("leavetable"), 0);
}

// All of it comes at once when the phone is back.
TEST_F(WayToATable, APartyThatHasBegunAndClosedMeanwhileLeadsHome) {
    world.goToParty();
    YarvelTableInfoStruct begun{.tableJid = world.house().person().table, .type = "party"};
    begun.tableState = "handle_answers";
    tell(begun);
    tell(YarvelTableUpdate{.kill = true, .sender = begun.tableJid});
    EXPECT_TRUE(world.waitFor(kPlayButton, 5)) << testing::PrintToString(world.texts());
}

TEST_F(WayToATable, ThePartyOfAnInvitationTakesThePlaceOfAPublicWaitingRoom) {
    world.goToMatchMaking();
    const auto reply = hold("invitereply");
    acceptInvitation();
    ASSERT_TRUE(reply->line);
    reply->answer("<query xmlns='yarvel:iq:invitereply'><accept>yes</accept></query>");
    reply->line.load()->push(
        "<query xmlns='yarvel:iq:tableinfo'><type>party</type><tablestate>wait_for_players</tablestate>"
        "<table_invite_password>1111</table_invite_password></query>",
        reply->request.attribute("to"));
    world.run(3);
    EXPECT_TRUE(world.shows("FINDING FRIENDS"));
    EXPECT_TRUE(world.shows("PARTY CODE"));
    EXPECT_FALSE(world.shows("FINDING PLAYERS"));
}

TEST_F(WayToATable, BackIntoAGameTakesItsNoticeAlongWhenThePlayerQuits) {
    goToAQuestion();
    world.house().answerOnce("joinactivetable", "");
    world.house().cutLine();
    ASSERT_TRUE(world.waitFor("Fetching game information."));
    world.pressBack();
    world.tap("Yes");
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Message));
}

TEST_F(WayToATable, ALinkFromAGameJoinsOnceHoweverLateTheAnswer) {
    goToAQuestion();
    const int joins = world.asked("jointable");
    expectRudeness(Rudeness::AnswerLate);
    follow({{"message", "1111"}});
    EXPECT_TRUE(world.runUntil([this] { return isIn("1111"); }));
    world.run(3);
    EXPECT_TRUE(isIn("1111"));
    EXPECT_EQ(world.asked("jointable"), joins + 1);
    EXPECT_TRUE(world.shows("FINDING FRIENDS"));
}

TEST_F(WayToATable, ALinkTappedOutsideLeadsFromAGameOrAWaitingRoomToItsParty) {
    for (const bool fromGame : {true, false}) {
        SCOPED_TRACE(fromGame ? "game" : "waiting room");
        if (fromGame) {
            goToAQuestion();
        } else {
            world.goToParty();
        }
        comeBackWith({{"message", "1111"}});
        EXPECT_TRUE(world.runUntil([this] { return isIn("1111"); }));
        world.run(2);
        EXPECT_TRUE(world.shows("FINDING FRIENDS"));
    }
}

TEST_F(WayToATable, ALinkTappedOutsideWaitsForTheTableOnTheWayBack) {
    world.goToParty("1111");
    const auto comeback = hold("joinactivetable");
    world.restart();
    follow({{"message", "1234"}});
    ASSERT_TRUE(world.runUntil([&] { return comeback->line && world.shows(kPlayButton); }));
    world.run(1);
    EXPECT_EQ(world.asked("jointable"), 1);  // that of before
}

// The server may or may not have heard the request whose answer never comes.
TEST_F(WayToATable, ALinkWhoseAnswerIsLostPaysForOneSeat) {
    for (const int seed : {1, 2, 3, 4}) {
        SCOPED_TRACE(seed);
        world.house().forget();
        world.house().setMood({.rudeness = 1, .kinds = {Rudeness::EndStream}, .seed = static_cast<unsigned>(seed)});
        follow({{"message", "1111"}});
        EXPECT_TRUE(world.runUntil([this] { return isIn("1111"); }));
        world.run(2);
        EXPECT_TRUE(isIn("1111"));
        EXPECT_EQ(world.house().seatings().size(), 1u);
        world.tap(kBackButton);
        world.tap("Yes");
        world.run(2);
    }
}

TEST_F(WayToATable, ARefusedInvitationLeavesThePlayerInTheirGame) {
    goToAQuestion();
    const std::string table = world.house().person().table;
    world.house().refuseOnce("invitereply", "Full");
    acceptInvitation();
    world.run(0.5f);
    world.savePicture("error-over-question");
    EXPECT_THAT(world.texts(), testing::Contains(testing::HasSubstr("Full")));
    world.run(2);
    EXPECT_TRUE(inPlay());
    EXPECT_TRUE(world.game().table().isCurrentTable(table));
}

TEST_F(WayToATable, AWithdrawnInvitationGivesBackTheSeatToWhichItHasLed) {
    acceptInvitation();
    ASSERT_TRUE(isIn("1111"));
    world.house().send(practice::Surprise::InvitationWithdrawn);
    expectAtRest();
}

TEST_F(WayToATable, ATournamentIsNotWaitedForAtTheEmptyPageOfTheBiddingBefore) {
    world.goToBidding();
    follow({{"tournament", "start:open"}});
    world.run(1);
    EXPECT_TRUE(world.shows("STARTING TOURNAMENT"));
    EXPECT_FALSE(world.shows("BID NOW"));
}

TEST_F(WayToATable, ARefusedCheckForTheActiveTableIsRepeated) {
    goToAQuestion();
    const std::string table = world.house().person().table;
    world.house().refuseOnce("activetable", "Busy");
    const auto rejoins = world.asked("joinactivetable");
    world.house().cutLine();
    EXPECT_TRUE(world.runUntil([&] { return world.asked("joinactivetable") > rejoins; }, 20));
}

TEST_F(WayToATable, ALateCheckForTheActiveTableLeavesThePlayerAtATableTakenMeanwhile) {
    const auto check = hold("activetable");
    world.house().cutLine();
    ASSERT_TRUE(world.runUntil([&] { return check->line != nullptr; }, 20));
    follow({{"message", "1111"}});
    ASSERT_TRUE(world.runUntil([this] { return isIn("1111"); }, 20));
    check->answer("<query xmlns='game:iq:activetable'/>");
    world.run(3);
    EXPECT_TRUE(isIn("1111"));
}

TEST_F(WayToATable, TheCheckForTheActiveTableIsMadeAfterAWayThatLedNowhere) {
    goToAQuestion();
    const std::string table = world.house().person().table;
    const auto rejoins = world.asked("joinactivetable");
    const auto check = hold("activetable");
    world.house().cutLine();
    ASSERT_TRUE(world.runUntil([&] { return check->line != nullptr; }, 20));
    const auto reply = hold("invitereply");
    acceptInvitation();
    ASSERT_TRUE(reply->line);
    check->answer("<query xmlns='game:iq:activetable'/>");
    world.run(1);
    reply->line.load()->refuse(reply->request, "<query xmlns='yarvel:iq:invitereply'><error>Full</error></query>");
    EXPECT_TRUE(world.runUntil([&] { return world.asked("joinactivetable") > rejoins; }, 5));
    EXPECT_TRUE(world.game().table().isCurrentTable(table));
}

TEST_F(WayToATable, IsNotCoveredByThePanelThatWasAskedForBefore) {
    const auto figures = hold("yarvel:iq:relearning");
    const auto seat = hold("yarvel:iq:jointable");
    world.tap("yq_rl_icon.png");
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([&] { return figures->line && seat->line; }));
    figures->answer("");
    world.run(1);
    EXPECT_FALSE(world.game().panels().isPanelOpen(PanelKind::Relearning));
}

TEST_F(WayToATable, IsNotCoveredByTheListThatWasAskedForBeforeAnInvitation) {
    const auto achievements = hold("yarvel:iq:achievement");
    world.tap("achievement.png");
    acceptInvitation();
    ASSERT_TRUE(world.waitFor("FINDING FRIENDS"));
    ASSERT_TRUE(achievements->line);
    achievements->answer("");
    world.run(1);
    EXPECT_FALSE(world.game().panels().isPanelOpen(PanelKind::Achievements));
}

TEST_F(WayToATable, IsNotCoveredByTheNoticeOfAProfileThatIsSlowToCome) {
    world.goToMatchMaking();
    const auto profile = hold("playerinfo");
    world.tap("player_gl.png");
    ASSERT_TRUE(profile->line && world.shows("Loading"));
    ASSERT_TRUE(world.waitFor("BID NOW"));
    world.run(1);
    EXPECT_FALSE(world.shows("Loading"));
    profile->line.load()->refuse(profile->request, "<query xmlns='yarvel:iq:playerinfo'><error>Busy</error></query>");
    world.run(1);
    EXPECT_FALSE(world.shows("Busy"));
}

TEST_F(WayToATable, IsNotCoveredByTheFiguresOfTheGameBefore) {
    world.game().joining().joinPublicTable("relearning", "");
    ASSERT_TRUE(world.runUntil([this] { return world.game().table().currentGame() != nullptr; }));
    const auto figures = hold("yarvel:iq:relearning");
    world.game().store().askForRelearningData(true, true);  // as its result does
    world.game().navigation().goBackToGameSelection();
    world.run(1);
    world.goToMatchMaking();
    ASSERT_TRUE(figures->line);
    figures->answer("");
    world.run(1);
    EXPECT_FALSE(world.game().panels().isPanelOpen(PanelKind::Relearning));
}

// The main thread hears of a login a frame after it.
TEST_F(WayToATable, IsNotGivenUpWhenItBeginsInTheFrameOfALogin) {
    world.server().closeDoor();
    world.house().cutLine();
    ASSERT_TRUE(world.runUntil([this] { return !world.game().me().isLoggedIn(); }));
    world.server().openDoor();
    for (int frame = 0; frame < 200 && !world.game().me().isLoggedIn(); ++frame) {
        world.step();
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    world.game().joining().joinPublicTable("party", "2222");
    ASSERT_TRUE(world.runUntil([this] { return isIn("2222"); }));
    world.run(3);
    EXPECT_TRUE(isIn("2222"));
    EXPECT_EQ(world.asked("jointable"), 1);
    EXPECT_EQ(world.asked("leavetable"), 0);
}

TEST_F(WayToATable, WhatWasMeantForATableOfACutLineIsNotDoneAtTheNext) {
    world.house().overrule("jointable", [](practice::Player&, const practice::Element&) {});
    world.game().party().sendPartyChallenge({"anna@quiz.test"});
    world.game().headToHead().setWatchingPlayerStateHTH(true);
    world.run(1);
    comeBackWith({});
    ASSERT_TRUE(world.runUntil([this] { return world.game().me().isLoggedIn(); }));
    world.run(3);
    world.goToMatchMaking();
    EXPECT_EQ(world.asked("invitefriend") + world.asked("activatepartyjoin"), 0);
}

struct NewTable {
    const char* state;
    const char* sight;  // what the player sees there
};
constexpr NewTable kNewTables[] = {{"wait_for_players", "FINDING FRIENDS"}, {"handle_answers", "Who won?"}};

std::string describe(const char* state, const std::string& me) {
    const auto player = [](const std::string& id, const std::string& name, const char* is) {
        return tag("player", tag("playerid", id) + tag("playername", name) + tag("player_state", is));
    };
    std::string options;
    for (const char* text : {"Kites", "Owls"}) options += tag("option", tag("text", text));
    return "<query xmlns='yarvel:iq:tableinfo'>" + tag("type", "party") + tag("tablestate", state) +
           player(me, "Me", "not-playing") + player("zoe@elsewhere.test", "Zoe", "playing") +
           tag("question", tag("id", "q9") + tag("question", "Who won?") + tag("timeout", "20000") +
                               tag("totaltimeout", "20000") + tag("utc_timeout", "4000000000") + options) +
           "</query>";
}

// The old table says goodbye during the change, or never.
TEST_F(WayToATable, AnInvitationInAGameLeadsToTheNewTableAsAWhole) {
    world.server().on("yarvel:iq:nextround", "");  // the house does not know of the new seat
    for (const bool saysGoodbye : {false, true}) {
        for (const auto& [state, sight] : kNewTables) {
            SCOPED_TRACE(std::string(state) + (saysGoodbye ? " after a goodbye" : ""));
            goToAQuestion();
            const auto reply = hold("invitereply");
            acceptInvitation();
            ASSERT_TRUE(reply->line);
            if (saysGoodbye) world.say("tableupdate", tag("kill", ""));
            world.run(0.3f);
            const std::string table = reply->request.attribute("to");
            reply->answer("<query xmlns='yarvel:iq:invitereply'><accept>yes</accept></query>");
            reply->line.load()->push(describe(state, world.game().me().myBareJid()), table);
            EXPECT_TRUE(world.waitFor(sight, 5));
            EXPECT_TRUE(world.waitFor("Zoe", 2));
            EXPECT_EQ(world.waitFor("Watch till next round", 1), inPlay());
            world.savePicture(std::string("taken-up-") + state);

            if (inPlay()) world.tap("Watch till next round");
            world.pressBack();
            world.tap("Yes");
            EXPECT_EQ(world.house().heard("leavetable").back().attribute("to"), table);
            world.game().navigation().goBackToGameSelection();
            ASSERT_TRUE(world.waitFor(kPlayButton, 5));
            world.run(3);
        }
    }
}

TEST_F(WayToATable, AGameBeginsForWhomTheServerHearsWhateverTheDeviceSaysOfItsNetwork) {
    world.goToBidding();
    world.setNetwork(false);
    world.run(1);
    ASSERT_TRUE(world.game().me().isLoggedIn() && !world.game().me().hasNetwork());
    ASSERT_TRUE(world.runUntil([this] { return world.house().question().has_value(); }));
    EXPECT_TRUE(world.waitFor(world.house().question()->text, 8));
}

TEST_F(WayToATable, AnAccountThatIsLostBehindTheCurtainIsFollowedByAGuest) {
    goToAQuestion();
    world.pressBack();
    world.tap("Yes");
    world.game().navigation().goBackToGameSelection();
    world.run(0.5f);
    world.server().player().endWithError("conflict");
    world.run(3);
    EXPECT_TRUE(world.waitFor(kPlayButton, 5));
    EXPECT_TRUE(world.game().me().isLoggedIn());
    EXPECT_FALSE(world.shows("Retrying To Connect"));
}

TEST_F(WayToATable, AResultThatTheLobbyShowsDoesNotPlayOnWhileThePhoneIsAway) {
    world.house().shape({.questions = 1, .kinds = {"text"}});
    engine::settings().setBool(keys::kAutoReplay, true);
    goToAQuestion();
    ASSERT_TRUE(world.waitFor("AGAIN", 60));
    world.restart();
    world.start();
    ASSERT_TRUE(world.waitFor("AGAIN", 5));
    ASSERT_TRUE(world.game().screen().runningLobby());
    const int energy = world.house().person().energy;
    engine::director().toBackground();
    world.run(40);
    EXPECT_LE(world.house().seatings().size(), 1u);
    EXPECT_GE(world.house().person().energy, energy);
}

TEST_F(WayToATable, ATournamentsInvitationChangesNothingAtAPublicTable) {
    goToAQuestion();
    world.house().send(practice::Surprise::TournamentInvitation);
    world.run(1);
    world.tap("acceptbtn.png");
    world.tap("OK");
    EXPECT_EQ(world.game().table().getGameType(), "public");
}

TEST_F(WayToATable, ToATournamentThatRefusesThePlayerEndsAtHomeNotInTheRoomLeftForIt) {
    for (const bool fromBidding : {true, false}) {
        fromBidding ? world.goToBidding() : world.goToParty();
        world.house().refuseOnce("jointable", "This tournament is over.");
        follow({{"tournament", "start:open"}});
        world.run(1);
        EXPECT_TRUE(world.shows("This tournament is over."));
        world.run(3);
        expectAtRest();
    }
}

TEST_F(WayToATable, ClosesThePageThatThePlayerReads) {
    const engine::OfflinePages pages;
    openWebView("https://elsewhere.test/");
    world.settle();
    ASSERT_TRUE(WebViewLayer::current());
    follow({{"join_table", "1"}});
    ASSERT_TRUE(world.runUntil([this] { return world.game().table().currentGame() != nullptr; }));
    EXPECT_FALSE(WebViewLayer::current());
}

// Of who has left a table and comes back to it, while others still sit there.
class WayBackToATable : public WayToATable {
protected:
    void quit() {
        world.pressBack();
        if (world.shows("Yes")) world.tap("Yes");
    }
    void followPartyLink() { follow({{"message", "1111"}}); }
    // The server is asked for the player's seat once the leave is refused, and tells of the old one when a new one is
    // on its way.
    void quitInVainAnd(const std::function<void()>& comeBack) {
        const std::string table = world.house().person().table;
        world.house().refuseOnce("leavetable", "Busy");
        const auto check = hold("activetable");
        quit();
        ASSERT_TRUE(world.runUntil([&] { return check->line != nullptr; }, 5));
        const int joins = world.asked("jointable");
        world.house().setDelays(2);
        comeBack();
        (void)world.runUntil([&] { return world.asked("jointable") > joins; }, 2);
        check->answer("<query xmlns='game:iq:activetable'>" + tag("table", table) + "</query>");
    }
    void expectSeat() {
        world.run(15);
        ASSERT_TRUE(world.game().table().currentGame());
        EXPECT_EQ(world.game().table().currentTableId(), world.house().person().table);
    }
};

TEST_F(WayBackToATable, ByAnInvitationAndALinkLeadsToASeat) {
    world.house().setDelays(1);
    acceptInvitation();
    followPartyLink();
    expectSeat();
}

TEST_F(WayBackToATable, ByAnInvitationTheBackKeyAndALinkLeadsToASeat) {
    world.house().setDelays(1);
    acceptInvitation();
    world.pressBack();
    followPartyLink();
    expectSeat();
}

TEST_F(WayBackToATable, AfterARefusedLeaveLeadsToASeat) {
    world.goToParty("1111");
    quitInVainAnd([this] { followPartyLink(); });
    expectSeat();
}

TEST_F(WayBackToATable, AfterALeaveWithoutALineLeadsToASeat) {
    world.goToParty("1111");
    world.pressBack();
    world.run(0.5f);
    world.house().cutLine();
    ASSERT_TRUE(world.until([this] { return !world.game().me().isLoggedIn(); }));
    world.stage().tap(engine::Stage::middleOf(*sight::find("Yes")));
    world.house().setDelays(2);
    ASSERT_TRUE(world.runUntil([this] { return world.game().me().isLoggedIn(); }, 20));
    followPartyLink();
    expectSeat();
}

}  // namespace
