// Tests what happens when a seat request is interrupted before the table is shown.

#include <chrono>
#include <thread>

#include "controller/economy/store.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/panels.h"
#include "controller/play/party.h"
#include "protocol/game/tables.h"
#include "way_to_a_table.h"
#include "widgets/web/web_view_layer.h"
#include "world/tell.h"

using practice::Rudeness;

namespace {

// The three beginnings share one world, so each round must leave the lobby at rest or the next one
// starts from a wrong state.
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
        // After five seconds without a table, a message covers the lobby. The back key has to end
        // the request along with that message.
        world.run(5);
        ASSERT_TRUE(world.game().dialogs().findDialog(DialogSlot::Message));
        world.pressBack();
        expectAtRest();
    }
}

// Goes through a whole game first, since "AGAIN" exists only on the result. Quitting the question
// leads there after a while, hence the long wait. From the result the back key asks for
// confirmation, so "Yes" has to follow, unlike in the lobby.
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
    // Half a second is long enough for the request to go out and too short for the late answer.
    // The twelve seconds after the back key let that answer arrive, and its seat must not be kept.
    world.run(0.5f);
    world.pressBack();
    world.run(12);
    expectAtRest();
}

// Directly after the start, the game still waits for the server to report the player's current seat.
TEST_F(WayToATable, OfAnInvitationIsEndedByTheBackKeyHoweverLateTheSeatComes) {
    // Holds back the answer about the current seat, so that the invitation is accepted while the
    // game does not yet know whether the player sits somewhere.
    const auto check = hold("activetable");
    world.restart();
    ASSERT_TRUE(world.waitFor(kPlayButton));
    const auto reply = hold("invitereply");
    acceptInvitation();
    ASSERT_TRUE(check->line);
    // An empty answer means that there is no current seat. Only then does the reply to the
    // invitation go out, which the next line waits for.
    check->answer("<query xmlns='game:iq:activetable'/>");
    ASSERT_TRUE(world.runUntil([&] { return reply->line != nullptr; }, 5));
    world.pressBack();
    world.run(8);
    // The server grants the seat long after the player went back. The game has to return it, with
    // exactly one "leavetable".
    reply->answer("<query xmlns='yarvel:iq:invitereply'><accept>yes</accept></query>");
    world.run(1);
    EXPECT_EQ(world.asked("leavetable"), 1);
}

TEST_F(WayToATable, LeavingWithoutALineCountsAfterTheNextLogin) {
    // With a single question the game soon reaches its result, which the third part of the test
    // needs.
    world.house().shape({.slowest_answer = 3, .questions = 1, .kinds = {"text"}});
    world.goToParty("1111");
    world.pressBack();
    // The player leaves at three places, the party room, a question and the result, each time
    // without a connection. The server cannot hear it at that moment, so the seat has to be given
    // up after the next login.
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

TEST_F(WayToATable, AskedForOnceMoreBeforeTheAnswerCostsOneSeat) {
    const auto play = hold("jointable");
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([&] { return play->line != nullptr; }, 5));
    world.pressBack();
    world.run(1);
    world.tap(kPlayButton);
    world.run(3);
    // Only the first "jointable" is held. A second one would have been seated by the server in the
    // usual way, so zero seatings prove that the second tap sent nothing new.
    EXPECT_EQ(world.house().seatings().size(), 0u);
    // The answer to the first request now serves the second tap: the player is seated at its
    // table, and no seat has to be returned.
    play->line.load()->answer(play->request, "<query xmlns='yarvel:iq:jointable'/>", kLateTable);
    describeWaitingRoom(*play->line, kLateTable);
    EXPECT_TRUE(world.game().table().isCurrentTable(kLateTable));
    EXPECT_EQ(world.asked("leavetable"), 0);
}

// The server has already taken the energy for the first request. It will either return the energy or give the player a
// seat, so a second request is allowed.
TEST_F(WayToATable, MayBeTakenAnewWithTheLastEnergy) {
    const auto play = hold("jointable");
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([&] { return play->line != nullptr; }, 5));
    // Emptied after the first request has gone out, so the second tap meets a player without
    // energy. It must not lead to the energy store.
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
    // This handler refuses every such request, not just the first. The game has to stop waiting
    // for the answer at some point, take its message away and let the player start.
    world.server().on("game:iq:activetable", [](practice::Player& line, const practice::Element& request) {
        line.refuse(request, "<query xmlns='game:iq:activetable'><error>Busy</error></query>");
    });
    world.restart();
    ASSERT_TRUE(world.waitFor(kPlayButton));
    ASSERT_TRUE(world.runUntil([this] { return !world.game().dialogs().findDialog(DialogSlot::Message); }, 15));
    world.tap(kPlayButton);
    EXPECT_TRUE(world.waitFor("FINDING PLAYERS", 5));
}

TEST_F(WayToATable, BackToTheFirstChoiceTakesUpItsAnswer) {
    const auto join = hold("jointable");
    // Chooses public, party and public again while the first request is unanswered. The last
    // choice equals the first, so the pending answer fits it.
    for (const char* type : {"public", "party", "public"}) {
        world.game().joining().joinPublicTable(type, "");
        world.run(1);
    }
    ASSERT_TRUE(join->line);
    join->line.load()->answer(join->request, "<query xmlns='yarvel:iq:jointable'/>", kLateTable);
    describeWaitingRoom(*join->line, kLateTable);
    EXPECT_TRUE(world.game().table().isCurrentTable(kLateTable));
    // The first "jointable" already makes up the total of one. So neither a second request was
    // sent nor a seat given back.
    EXPECT_EQ(world.asked("jointable") + world.asked("leavetable"), 1);
}

// The game receives these events all at once when the phone returns from the background.
TEST_F(WayToATable, APartyThatHasBegunAndClosedMeanwhileLeadsHome) {
    world.goToParty();
    // Both events carry the table at which the player sits, and no frame runs between them. The
    // game hears that the party is being played and that its table is closed before it can change
    // the scene.
    YarvelTableInfoStruct begun{.tableJid = world.house().person().table, .type = "party"};
    begun.tableState = "handle_answers";
    tell(begun);
    tell(YarvelTableUpdate{.kill = true, .sender = begun.tableJid});
    EXPECT_TRUE(world.waitFor(kPlayButton, 5)) << testing::PrintToString(world.texts());
}

TEST_F(WayToATable, BackIntoAGameTakesItsNoticeAlongWhenThePlayerQuits) {
    goToAQuestion();
    // The empty answer brings no game information, so the notice stays open until the player
    // quits.
    world.house().answerOnce("joinactivetable", "");
    world.house().cutLine();
    ASSERT_TRUE(world.waitFor("Fetching game information."));
    world.pressBack();
    world.tap("Yes");
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Message));
}

TEST_F(WayToATable, ARefusedCheckForTheActiveTableIsRepeated) {
    goToAQuestion();
    const std::string table = world.house().person().table;
    world.house().refuseOnce("activetable", "Busy");
    // Counted before the line is cut, so that only a return to the table after the refusal ends
    // the wait below. The refusal applies once; the repeated check succeeds and leads to
    // "joinactivetable".
    const auto rejoins = world.asked("joinactivetable");
    world.house().cutLine();
    EXPECT_TRUE(world.runUntil([&] { return world.asked("joinactivetable") > rejoins; }, 20));
}

TEST_F(WayToATable, IsNotCoveredByThePanelThatWasAskedForBefore) {
    // Both answers are held, which fixes the order: the panel is asked for first, then the seat,
    // and the figures arrive while the seat is still pending.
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
    // The invitation has already led into the party room when the list arrives, so the list would
    // open over that room.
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
    // The bidding begins while the profile is still loading. The notice has to go with the room,
    // and the refusal that comes later must not show its error over the game.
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
    // Placed before the figures are asked for, so that their answer can be kept until the player
    // has left this game and waits for another.
    const auto figures = hold("yarvel:iq:relearning");
    // Requests the same data as the result screen.
    world.game().store().askForRelearningData(true, true);
    world.game().navigation().goBackToGameSelection();
    world.run(1);
    world.goToMatchMaking();
    ASSERT_TRUE(figures->line);
    figures->answer("");
    world.run(1);
    EXPECT_FALSE(world.game().panels().isPanelOpen(PanelKind::Relearning));
}

// The main thread is notified of a login one frame later.
TEST_F(WayToATable, IsNotGivenUpWhenItBeginsInTheFrameOfALogin) {
    // The server is closed before the line is cut, so the game cannot log in again before the test
    // has seen it logged out.
    world.server().closeDoor();
    world.house().cutLine();
    ASSERT_TRUE(world.runUntil([this] { return !world.game().me().isLoggedIn(); }));
    world.server().openDoor();
    // Advances frame by frame to stop in the very frame in which the login shows. A longer run
    // would go past the moment under test. The pauses give the connection real time, at most about
    // four seconds in total.
    for (int frame = 0; frame < 200 && !world.game().me().isLoggedIn(); ++frame) {
        world.step();
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    world.game().joining().joinPublicTable("party", "2222");
    ASSERT_TRUE(world.runUntil([this] { return isIn("2222"); }));
    // Gives the delayed notice of the login time to arrive. It must neither end the request nor
    // cause a second one.
    world.run(3);
    EXPECT_TRUE(isIn("2222"));
    EXPECT_EQ(world.asked("jointable"), 1);
    EXPECT_EQ(world.asked("leavetable"), 0);
}

TEST_F(WayToATable, WhatWasMeantForATableOfACutLineIsNotDoneAtTheNext) {
    // The handler answers nothing, so no table comes for the challenge and the watching asked for
    // below.
    world.house().overrule("jointable", [](practice::Player&, const practice::Element&) {});
    world.game().party().sendPartyChallenge({"anna@quiz.test"});
    world.game().joining().setWatchingPlayerStateHTH(true);
    world.run(1);
    comeBackWith({});
    ASSERT_TRUE(world.runUntil([this] { return world.game().me().isLoggedIn(); }));
    world.run(3);
    world.goToMatchMaking();
    // After the new login the player sits at another table. Neither wish may be carried over to
    // it.
    EXPECT_EQ(world.asked("invitefriend") + world.asked("activatepartyjoin"), 0);
}

TEST_F(WayToATable, AGameBeginsForWhomTheServerHearsWhateverTheDeviceSaysOfItsNetwork) {
    world.goToBidding();
    // Changes only what the device reports. The connection stays up, as the check below confirms:
    // logged in, yet without a network.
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
    // Ends the session while the game is on its way back to the lobby. The player must arrive
    // there logged in again, without a notice about retrying.
    world.server().player().endWithError("conflict");
    world.run(3);
    EXPECT_TRUE(world.waitFor(kPlayButton, 5));
    EXPECT_TRUE(world.game().me().isLoggedIn());
    EXPECT_FALSE(world.shows("Retrying To Connect"));
}

TEST_F(WayToATable, AResultThatTheLobbyShowsDoesNotPlayOnWhileThePhoneIsAway) {
    world.house().shape({.questions = 1, .kinds = {"text"}});
    // With automatic replay the result would start another game by itself, which costs a seat and
    // energy.
    engine::settings().setBool(keys::kAutoReplay, true);
    goToAQuestion();
    ASSERT_TRUE(world.waitFor("AGAIN", 60));
    world.restart();
    world.start();
    ASSERT_TRUE(world.waitFor("AGAIN", 5));
    // After the restart the result is shown by the lobby and not by the game scene, which is the
    // case under test.
    ASSERT_TRUE(world.game().screen().runningLobby());
    const int energy = world.house().person().energy;
    engine::director().toBackground();
    world.run(40);
    EXPECT_LE(world.house().seatings().size(), 1u);
    // The energy may grow during the forty seconds, so only a loss counts as a failure.
    EXPECT_GE(world.house().person().energy, energy);
}

TEST_F(WayToATable, ClosesThePageThatThePlayerReads) {
    openWebView(world.house().address("/help"));
    world.settle();
    ASSERT_TRUE(WebViewLayer::current());
    // The link asks for a table while the page is open. The page has to be gone once the game
    // exists, as it would cover the table.
    follow({{"join_table", "1"}});
    ASSERT_TRUE(world.runUntil([this] { return world.game().table().currentGame() != nullptr; }));
    EXPECT_FALSE(WebViewLayer::current());
}

}  // namespace
