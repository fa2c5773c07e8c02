// Tests what happens when a seat request is interrupted before the table is shown.

#include <chrono>
#include <thread>

#include "controller/economy/store.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/panels.h"
#include "controller/play/party.h"
#include "protocol/game/tables.h"
#include "seat_test.h"
#include "widgets/web/web_view_layer.h"
#include "world/simulate_push.h"

using practice::Fault;

namespace {

TEST_F(SeatRequest, BackKeyCancelsTheRequestWhenTheServerSendsNoTable) {
    // The seat can be requested by the Play button, by creating a party or by a link, and the back
    // key must cancel all three.
    const std::function<void()> requests[] = {
        [this] { world.tap(kPlayButton); },
        [this] { world.game().party().createAPartyTable(); },
        [this] {
            followLink({{"message", "1111"}});
        },
    };
    for (const auto& request : requests) {
        // This is set again for each request, before it is sent.
        acceptWithoutTableInfo();
        request();
        world.run(5);
        // The waiting message must be open, so that the back key is known to act on a pending
        // request.
        ASSERT_TRUE(world.game().dialogs().findDialog(DialogSlot::Message));
        world.pressBack();
        expectIdleInLobby();
    }
}

TEST_F(SeatRequest, BackKeyCancelsTheRequestOfThePlayAgainButton) {
    goToAQuestion();
    world.pressBack();
    world.tap("Yes");
    ASSERT_TRUE(world.waitFor("AGAIN", 40));
    // The first game needs a complete seat request, so the fault is set only when the result is on
    // the screen. Here the back key also needs a confirmation, unlike in the lobby.
    acceptWithoutTableInfo();
    world.tap("AGAIN");
    world.run(5);
    world.pressBack();
    world.tap("Yes");
    world.run(1);
    expectIdleInLobby();
}

TEST_F(SeatRequest, SeatGrantedAfterThePlayerCancelledIsReleased) {
    enableFault(Fault::DelayRequest);
    world.game().party().createAPartyTable();
    // The player cancels half a second after the request, while the server still delays it. The 12
    // seconds afterwards leave time for the late seat to arrive and be given back.
    world.run(0.5f);
    world.pressBack();
    world.run(12);
    expectIdleInLobby();
}

TEST_F(SeatRequest, ReportsExactlyOnceThatALostConnectionHasInterruptedIt) {
    // The connection is cut only after the server has received the request, so the search is
    // really interrupted and not just unsent. A failed ASSERT returns from the lambda alone and
    // needs its void return type.
    const auto loseSearch = [this] {
        const auto join = holdNextRequest("jointable");
        world.tap(kPlayButton);
        ASSERT_TRUE(world.runUntil([&] { return join->connection != nullptr; }, 5));
        world.gameServer().disconnect();
    };
    loseSearch();
    // The message must be visible for 2.5 to 3.5 seconds in total. If it were shown a second time,
    // the sum would be about 6 seconds.
    EXPECT_NEAR(measureVisibleSeconds(kConnectionLostText, 20), 3, 0.5f);
    expectIdleInLobby();

    loseSearch();
    ASSERT_TRUE(world.waitFor(kConnectionLostText, 10));
    // A new request starts while the message is still shown. After the return to the lobby, the
    // old message must not come back even for a moment, so the expected time is exactly 0.
    world.game().seatManager().joinPublicTable("public", "");
    ASSERT_TRUE(world.waitFor("FINDING PLAYERS", 5));
    returnToLobby();
    EXPECT_EQ(measureVisibleSeconds(kConnectionLostText, 3), 0);
}

// The server has not received the request to leave the previous table, so it still reports that seat after the login.
TEST_F(SeatRequest, ReportsALostConnectionEvenIfThePlayerStillHasToLeaveAnotherTable) {
    goToAQuestion();
    // The held request keeps the old seat alive on the server. The search below therefore starts
    // while the player is still leaving, and the lost connection hits both requests.
    const auto leave = holdNextRequest("leavetable");
    quitTable();
    ASSERT_TRUE(world.waitFor(kPlayButton, 15));
    world.run(1);
    world.tap(kPlayButton);
    ASSERT_TRUE(world.waitFor("Searching for game", 5));
    world.gameServer().disconnect();
    EXPECT_TRUE(world.waitFor(kConnectionLostText, 20));
    world.run(3);
    expectIdleInLobby();
}

// Directly after the start, the game still waits for the server to report the player's current seat.
TEST_F(Invitation, SeatGrantedAfterThePlayerCancelledIsReleased) {
    const auto check = holdNextRequest("activetable");
    world.restart();
    ASSERT_TRUE(world.waitFor(kPlayButton));
    const auto reply = holdNextRequest("invitereply");
    acceptInvitation();
    ASSERT_TRUE(check->connection);
    // An answer without a table means that the player has no seat, so the game can go on with the
    // accepted invitation and send its reply.
    check->answer("<query xmlns='game:iq:activetable'/>");
    ASSERT_TRUE(world.runUntil([&] { return reply->connection != nullptr; }, 5));
    world.pressBack();
    world.run(8);
    reply->answer("<query xmlns='yarvel:iq:invitereply'><accept>yes</accept></query>");
    world.run(1);
    // The acceptance arrives eight seconds after the player cancelled. No request would leave the
    // player in the party, and a second one would be superfluous.
    EXPECT_EQ(world.requestCount("leavetable"), 1);
}

TEST_F(LeaveTableRequest, IsSentAtTheNextLoginWhenThePlayerLeftOffline) {
    // With a single text question and quick robots, the last part reaches the result page and its
    // home button soon.
    world.gameServer().setGameplay(
        {.max_robot_answer_seconds = 3, .max_questions_per_game = 1, .question_kinds = {"text"}});
    world.goToParty("1111");
    world.pressBack();
    // The player leaves offline from three places: a party, a running question and the result
    // page. Each part needs a new seat, so the next one also depends on the previous seat having
    // been given up.
    tapWithoutConnection("Yes");
    expectIdleInLobby();

    goToAQuestion();
    world.pressBack();
    tapWithoutConnection("Yes");
    expectIdleInLobby();

    goToAQuestion();
    ASSERT_TRUE(world.waitFor("home.png"));
    world.run(1);
    tapWithoutConnection("home.png");
    expectIdleInLobby();
}

TEST_F(SeatRequest, PlayerGetsOnlyOneSeatWhenPlayIsCancelledAndTappedAgain) {
    const auto play = holdNextRequest("jointable");
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([&] { return play->connection != nullptr; }, 5));
    world.pressBack();
    world.run(1);
    world.tap(kPlayButton);
    world.run(3);
    // Only the first request is held. A second one would be processed normally and give the player
    // a seat, so an empty list shows that the second tap sent none.
    EXPECT_EQ(world.gameServer().seatEvents().size(), 0u);
    // The reply to the cancelled request now serves the second tap. The seat is wanted again, so
    // the game must keep it and send no request to leave.
    play->connection.load()->answer(play->request, "<query xmlns='yarvel:iq:jointable'/>", kLateTable);
    pushWaitingTable(*play->connection, kLateTable);
    EXPECT_TRUE(world.game().table().isCurrentTable(kLateTable));
    EXPECT_EQ(world.requestCount("leavetable"), 0);
}

// The server has already taken the energy for the first request. It will either return the energy or give the player a
// seat, so a second request is allowed.
TEST_F(SeatRequest, CanBeRepeatedWhenTheCancelledRequestUsedTheLastEnergy) {
    const auto play = holdNextRequest("jointable");
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([&] { return play->connection != nullptr; }, 5));
    // The energy is set to zero only after the server has the request, because the first tap must
    // still find enough energy.
    world.gameServer().setEnergy(0);
    world.pressBack();
    world.run(1);
    world.tap(kPlayButton);
    world.run(3);
    EXPECT_FALSE(world.game().panels().isPanelOpen(PanelKind::EnergyStore));
    play->connection.load()->answer(play->request, "<query xmlns='yarvel:iq:jointable'/>", kLateTable);
    pushWaitingTable(*play->connection, kLateTable);
    EXPECT_TRUE(world.game().table().isCurrentTable(kLateTable));
}

TEST_F(SeatRequest, SucceedsWhenTheServerRejectsTheActiveTableCheck) {
    world.xmppServer().on(
        "game:iq:activetable", [](practice::ClientConnection& connection, const practice::Element& request) {
            connection.refuse(request, "<query xmlns='game:iq:activetable'><error>Busy</error></query>");
        });
    world.restart();
    ASSERT_TRUE(world.waitFor(kPlayButton));
    // The server refuses every check, so the message can only close when the game stops insisting
    // on an answer. Play must work after that.
    ASSERT_TRUE(
        world.runUntil([this] { return !world.game().dialogs().findDialog(DialogSlot::Message); }, kMaxWaitSeconds));
    world.tap(kPlayButton);
    EXPECT_TRUE(world.waitFor("FINDING PLAYERS", 5));
}

TEST_F(SeatRequest, SwitchingGameTypesBackAndForthSendsOnlyOneRequest) {
    const auto join = holdNextRequest("jointable");
    // The last type is the same as the first, whose request is still unanswered, so its reply can
    // serve the third call.
    for (const char* type : {"public", "party", "public"}) {
        world.game().seatManager().joinPublicTable(type, "");
        world.run(1);
    }
    ASSERT_TRUE(join->connection);
    join->connection.load()->answer(join->request, "<query xmlns='yarvel:iq:jointable'/>", kLateTable);
    pushWaitingTable(*join->connection, kLateTable);
    EXPECT_TRUE(world.game().table().isCurrentTable(kLateTable));
    // The held request proves that at least one request to join was sent. A sum of 1 therefore
    // means exactly one request to join and none to leave.
    EXPECT_EQ(world.requestCount("jointable") + world.requestCount("leavetable"), 1);
}

// The game receives these events all at once when the phone returns from the background.
TEST_F(TableChange, ReturnsToTheLobbyWhenAPartyClosesImmediatelyAfterItsStart) {
    world.goToParty();
    YarvelTableInfoStruct table{.tableJid = world.gameServer().playerInfo().table, .type = "party"};
    table.tableState = "handle_answers";
    // No frame runs between the two events, so the game is told to start and to close the same
    // table before it can finish the change of scene.
    simulatePush(table);
    simulatePush(YarvelTableUpdate{.kill = true, .sender = table.tableJid});
    EXPECT_TRUE(world.waitFor(kPlayButton, 5)) << testing::PrintToString(world.texts());
}

TEST_F(Rejoin, WaitingNoticeClosesWhenThePlayerQuitsTheGame) {
    goToAQuestion();
    world.gameServer().answerOnce("joinactivetable", "");
    world.gameServer().disconnect();
    // The notice must be open before the player quits, or the last check would prove nothing. No
    // extra time is given after the tap, so quitting itself has to close the notice.
    ASSERT_TRUE(world.waitFor("Fetching game information."));
    world.pressBack();
    world.tap("Yes");
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Message));
}

TEST_F(Rejoin, RepeatsAnActiveTableCheckThatTheServerRejected) {
    goToAQuestion();
    const std::string table = world.gameServer().playerInfo().table;
    world.gameServer().refuseOnce("activetable", "Busy");
    // The number is compared with its value before the disconnect. A refused check names no table,
    // so a new rejoin request shows that the check was repeated.
    const auto rejoins = world.requestCount("joinactivetable");
    world.gameServer().disconnect();
    EXPECT_TRUE(world.runUntil([&] { return world.requestCount("joinactivetable") > rejoins; }, 20));
}

TEST_F(LateServerReply, DoesNotOpenTheRelearningPanelDuringASeatRequest) {
    const auto statistics = holdNextRequest("yarvel:iq:relearning");
    const auto seat = holdNextRequest("yarvel:iq:jointable");
    world.tap("yq_rl_icon.png");
    world.tap(kPlayButton);
    // Both requests must be at the server before the statistics are answered. The seat request
    // stays open, so the late answer arrives in the middle of it.
    ASSERT_TRUE(world.runUntil([&] { return statistics->connection && seat->connection; }));
    statistics->answer("");
    world.run(1);
    EXPECT_FALSE(world.game().panels().isPanelOpen(PanelKind::Relearning));
}

TEST_F(LateServerReply, DoesNotOpenTheAchievementListOverAPartyRoom) {
    const auto achievements = holdNextRequest("yarvel:iq:achievement");
    world.tap("achievement.png");
    acceptInvitation();
    // The party room is on the screen before the held reply is sent, so a list opened by that
    // reply would cover it.
    ASSERT_TRUE(world.waitFor("FINDING FRIENDS"));
    ASSERT_TRUE(achievements->connection);
    achievements->answer("");
    world.run(1);
    EXPECT_FALSE(world.game().panels().isPanelOpen(PanelKind::Achievements));
}

TEST_F(LateServerReply, ShowsNoProfileErrorOverTheBiddingPage) {
    world.goToMatchMaking();
    const auto profile = holdNextRequest("playerinfo");
    world.tap("player_gl.png");
    ASSERT_TRUE(profile->connection && world.shows("Loading"));
    // The game moves on to the bidding page while the profile is still loading. The loading notice
    // must close with the change, and the refusal that follows must not show its text.
    ASSERT_TRUE(world.waitFor("BID NOW"));
    world.run(1);
    EXPECT_FALSE(world.shows("Loading"));
    profile->connection.load()->refuse(profile->request,
                                       "<query xmlns='yarvel:iq:playerinfo'><error>Busy</error></query>");
    world.run(1);
    EXPECT_FALSE(world.shows("Busy"));
}

TEST_F(LateServerReply, DoesNotOpenTheRelearningPanelOverTheNextTable) {
    world.game().seatManager().joinPublicTable("relearning", "");
    ASSERT_TRUE(world.runUntil([this] { return world.game().table().currentGame() != nullptr; }));
    const auto statistics = holdNextRequest("yarvel:iq:relearning");
    // Requests the same data as the result screen.
    world.game().store().askForRelearningData(true, true);
    world.game().navigation().goBackToGameSelection();
    world.run(1);
    // The statistics belong to the first table, but their answer comes only when the player is
    // already at the next one.
    world.goToMatchMaking();
    ASSERT_TRUE(statistics->connection);
    statistics->answer("");
    world.run(1);
    EXPECT_FALSE(world.game().panels().isPanelOpen(PanelKind::Relearning));
}

// The main thread is notified of a login one frame later.
TEST_F(SeatRequest, IsNotCancelledWhenSentInTheSameFrameAsTheLogin) {
    world.xmppServer().refuseConnections();
    world.gameServer().disconnect();
    ASSERT_TRUE(world.runUntil([this] { return !world.game().me().isLoggedIn(); }));
    world.xmppServer().acceptConnections();
    // Single steps let the test stop in the very frame in which the login becomes visible, and the
    // request below is sent before another frame runs. The real pause gives the network time to
    // work; 200 steps of 20 ms allow at least 4 seconds.
    for (int frame = 0; frame < 200 && !world.game().me().isLoggedIn(); ++frame) {
        world.step();
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    world.game().seatManager().joinPublicTable("party", "2222");
    ASSERT_TRUE(world.runUntil([this] { return isAtParty("2222"); }));
    // A late cancellation would come in the following frames, so the table and both counts are
    // checked after three more seconds.
    world.run(3);
    EXPECT_TRUE(isAtParty("2222"));
    EXPECT_EQ(world.requestCount("jointable"), 1);
    EXPECT_EQ(world.requestCount("leavetable"), 0);
}

TEST_F(SeatRequest, FriendsInvitedToALostTableAreNotInvitedToTheNextTable) {
    // The server never answers this request, so the friends are waiting for a table that does not
    // come into being.
    world.gameServer().interceptOnce("jointable", [](practice::ClientConnection&, const practice::Element&) {});
    world.game().party().sendPartyChallenge({"anna@quiz.test"});
    world.game().seatManager().setWatchingPlayerStateHTH(true);
    world.run(1);
    reconnectWithLink({});
    ASSERT_TRUE(world.runUntil([this] { return world.game().me().isLoggedIn(); }));
    world.run(3);
    world.goToMatchMaking();
    // Counts cannot be negative, so a sum of 0 excludes both kinds of invitation.
    EXPECT_EQ(world.requestCount("invitefriend") + world.requestCount("activatepartyjoin"), 0);
}

TEST_F(NetworkStatus, GameStartsEvenWhenThePhoneWronglyReportsNoNetwork) {
    world.goToBidding();
    world.setNetwork(false);
    world.run(1);
    // The test needs this contradiction: the phone reports no network although the login still
    // holds.
    ASSERT_TRUE(world.game().me().isLoggedIn() && !world.game().me().hasNetwork());
    // The question is optional and must have a value before its text is read below.
    ASSERT_TRUE(world.runUntil([this] { return world.gameServer().currentQuestion().has_value(); }));
    EXPECT_TRUE(world.waitFor(world.gameServer().currentQuestion()->text, 8));
}

TEST_F(GuestLogin, IsRepeatedAfterALoginConflictDuringASceneChange) {
    goToAQuestion();
    world.pressBack();
    world.tap("Yes");
    world.game().navigation().goBackToGameSelection();
    // Half a second later the change of scene is still running, and the conflict ends the stream
    // at that point.
    world.run(0.5f);
    world.xmppServer().waitForLogin().endStreamWithError("conflict");
    world.run(3);
    EXPECT_TRUE(world.waitFor(kPlayButton, 5));
    EXPECT_TRUE(world.game().me().isLoggedIn());
    EXPECT_FALSE(world.shows("Retrying To Connect"));
}

TEST_F(AutoReplay, StartsNoNewGameWhileTheAppIsInTheBackground) {
    world.gameServer().setGameplay({.max_questions_per_game = 1, .question_kinds = {"text"}});
    engine::settings().setBool(keys::kAutoReplay, true);
    goToAQuestion();
    ASSERT_TRUE(world.waitFor("AGAIN", 60));
    world.restart();
    world.start();
    ASSERT_TRUE(world.waitFor("AGAIN", 5));
    ASSERT_TRUE(world.game().screen().runningLobby());
    // The energy is read before the app goes to the background, since a new game would use some of
    // it. More energy than before is accepted.
    const int energy = world.gameServer().playerInfo().energy;
    engine::director().enterBackground();
    world.run(40);
    EXPECT_LE(world.gameServer().seatEvents().size(), 1u);
    EXPECT_GE(world.gameServer().playerInfo().energy, energy);
}

TEST_F(DeepLink, ClosesAnOpenWebPage) {
    openWebView(world.gameServer().url("/help"));
    world.processUntilIdle();
    // The page must be open first, or its absence at the end would show nothing.
    ASSERT_TRUE(WebViewLayer::current());
    followLink({{"join_table", "1"}});
    ASSERT_TRUE(world.runUntil([this] { return world.game().table().currentGame() != nullptr; }));
    EXPECT_FALSE(WebViewLayer::current());
}

}  // namespace
