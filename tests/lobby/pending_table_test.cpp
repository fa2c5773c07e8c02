// A tap cancels only what the player can see. It must not cancel a running game that has not been shown again yet, an
// invitation that was just accepted, or a link that waits for the connection.

#include "controller/flow/navigation.h"
#include "seat_test.h"
#include "widgets/web/web_view_layer.h"

namespace {

// Each request runs once while the splash screen may still be up and once with the lobby visible,
// so there are six passes. In both situations the seat at the running game must win over the
// request.
TEST_F(Rejoin, LinksAndInvitationsDoNotReplaceTheRunningGameAfterARestart) {
    const TableRequest requests[] = {{"a link to a tournament", {{"tournament", "start:open"}}},
                                     {"a link to any table", {{"join_table", "1"}}},
                                     {"an invitation", {}}};
    for (const bool isOnSplash : {true, false}) {
        for (const TableRequest& request : requests) {
            SCOPED_TRACE(std::string(request.name) + (isOnSplash ? " on the splash screen" : " in the lobby"));
            goToAQuestion();
            const std::string table = assignedTable();
            // Only the lobby case holds back the reply that leads to the table. Otherwise the game
            // could be back at the table before the request is executed in the lobby.
            if (!isOnSplash) delayReply("game:iq:joinactivetable");
            world.restart();
            ASSERT_TRUE(world.waitUntil([this] { return world.game().me().isLoggedIn(); }));
            world.processUntilIdle();
            // On the splash screen the left side is already true, so the wait for the Play button
            // is skipped and the request follows directly after the login.
            ASSERT_TRUE(isOnSplash || world.waitFor(kPlayButton, 10));
            executeRequest(request);
            EXPECT_TRUE(world.runUntil([&] { return isInGameScene() && isAt(table); }, 15));
            // The wait above ends as soon as the table is shown. These extra seconds give a late
            // request the chance to move the player, which the next check would then notice.
            world.run(3);
            EXPECT_TRUE(isAt(table));
            returnToLobby();
            expectIdleInLobby();
        }
    }
}

// The game has already returned to the table when the lobby executes the link.
TEST_F(Rejoin, TournamentLinkDuringTheSplashScreenDoesNotReplaceTheCurrentTable) {
    for (const bool isWaitingRoom : {true, false}) {
        SCOPED_TRACE(isWaitingRoom ? "waiting room" : "bidding");
        isWaitingRoom ? world.goToParty() : world.goToBidding();
        const std::string table = assignedTable();
        world.restart();
        ASSERT_TRUE(world.waitUntil([this] { return world.game().me().isLoggedIn(); }));
        world.processUntilIdle();
        // The link arrives before the lobby exists, so it has to be kept until then. The wait
        // below ends when the lobby runs, and three more seconds let the link take effect.
        followLink({{"tournament", "start:open"}});
        ASSERT_TRUE(world.runUntil([this] { return world.game().screen().runningLobby() != nullptr; }, 10));
        world.run(3);
        // The id was read before the restart, so a seat at a newly opened table fails here even if
        // that table looks the same.
        EXPECT_TRUE(isAt(table));
        returnToLobby();
    }
}

// The player has not seen the game yet, but only the search for other players.
TEST_F(Rejoin, BackKeyDoesNotGiveUpAGameThatStartedWhileOffline) {
    // Each case stops the way back to the table at a different stage, recognised by its notice:
    // still offline, asking for active games, asking to join one, and joined with an empty answer.
    const struct {
        const char* notice;
        std::function<void()> delayReturn;  // null to stay offline
    } cases[] = {
        {"Check your internet connection", nullptr},
        {"Checking for any previous games", [this] { delayReply("game:iq:activetable"); }},
        {"Joining active game", [this] { delayReply("game:iq:joinactivetable"); }},
        {"Fetching game information.", [this] { world.gameServer().answerOnce("joinactivetable", ""); }},
    };
    for (const auto& [notice, delayReturn] : cases) {
        SCOPED_TRACE(notice);
        world.goToMatchMaking();
        const std::string table = assignedTable();
        loseConnection();
        // The server plays on while the client is offline. Once it has a current question the game
        // has started, although the player last saw the search for players.
        ASSERT_TRUE(world.runUntil([this] { return world.gameServer().currentQuestion().has_value(); }));
        // An empty function counts as false, so the first case skips this block and stays offline.
        // In the other cases the delay must be set before the connection returns, or the request
        // could be answered normally.
        if (delayReturn) {
            delayReturn();
            restoreConnection();
        }
        ASSERT_TRUE(world.waitFor(notice, 20));
        world.pressBack();
        world.run(1);
        // The offline case reconnects only now, so its back key was handled without any
        // connection. The return to the same table must then still happen.
        if (!delayReturn) restoreConnection();
        EXPECT_TRUE(world.runUntil([&] { return isInGameScene() && isAt(table); }, 20));
        returnToLobby();
    }
}

// The link arrives offline and has to survive three kinds of leaving: the home button on the
// result screen, the back key in the lobby, and the back key during the check for active games.
TEST_F(DeepLink, OpensThePartyAfterReconnectingEvenIfThePlayerPressedBack) {
    constexpr char kCheck[] = "Checking for any previous games";
    for (const char* visibleItem : {kHomeButton, kPlayButton, kCheck}) {
        SCOPED_TRACE(visibleItem);
        // This compares addresses, not text. It works because the list holds pointers to the same
        // arrays that are compared here and below.
        if (visibleItem == kHomeButton) goToAResult();
        loseConnection();
        followLink({{"message", "1111"}});
        world.run(1);
        // Stays null except in the case that needs the check on screen. The hold is set up before
        // reconnecting so that it catches the request sent afterwards.
        const auto check = visibleItem == kCheck ? holdNextRequest("activetable") : nullptr;
        if (check) restoreConnection();
        ASSERT_TRUE(world.waitFor(visibleItem, 20));
        visibleItem == kHomeButton ? world.tap(kHomeButton) : world.pressBack();
        world.run(3);
        // Removes whatever still blocks the link. The held check gets an answer that names no
        // active table, and the other two cases get their connection back for the first time.
        check ? check->answer("<query xmlns='game:iq:activetable'/>") : restoreConnection();
        EXPECT_TRUE(world.runUntil([this] { return isAtParty("1111"); }, 20));
        returnToLobby();
    }
}

TEST_F(TableChange, ButtonsOfTheResultScreenDoNotCancelTheChangeToANewTable) {
    const TableRequest requests[] = {{"an invitation", {}},
                                     {"a link to a party", {{"message", "1111"}}},
                                     {"a link to any table", {{"join_table", "1"}}}};
    for (const TableRequest& request : requests) {
        SCOPED_TRACE(request.name);
        goToAResult();
        const std::string before = assignedTable();
        // Takes the position while the button can still be found. The later tap goes straight to
        // this point, whatever covers the button by then.
        const engine::Vec2 home = engine::TestStage::centerOf(*on_screen::find(kHomeButton));
        // The player gets the new seat a moment after the old table has closed.
        world.gameServer().setFaultMode({.probability = 1,
                                         .faults = {practice::Fault::DelayRequest},
                                         .topic = "yarvel:iq:invitereply",
                                         .min_request_delay_seconds = 1.5,
                                         .max_request_delay_seconds = 1.5});
        executeRequest(request);
        // An empty link marks the invitation. For it the test itself reports the end of the old
        // table, while the reply with the new seat is still held back.
        if (request.link.empty()) world.pushFromTable("tableupdate", makeElement("kill", ""));
        // After 0.3 seconds the invitation reply is still about 1.2 seconds away, so the tap and
        // the back key fall between the old table and the new one.
        world.run(0.3f);
        ASSERT_TRUE(isInGameScene());
        world.savePicture("clouds-over-result");
        world.stage().tap(home);
        world.stage().releaseKey(engine::kBackKey);
        world.run(5);
        EXPECT_TRUE(world.game().screen().runningLobby());
        EXPECT_NE(assignedTable(), before);
        EXPECT_TRUE(isAt(assignedTable()));
        returnToLobby();
    }
}

// The server lets the player back to the table only after the game has reported an error.
TEST_F(Rejoin, PlayButtonDoesNotReplaceATableRestoredDuringTheEnergyAnimation) {
    const std::pair<const char*, const char*> tables[] = {{"party", "1111"}, {"tournament", "open"}};
    // With a start delay of 300 seconds the tournament stays in its waiting phase for the whole
    // test.
    world.gameServer().setGameplay({.tournament_start_delay_seconds = 300});
    // The empty handler swallows the request, so the game waits in vain and finally reports the
    // failed return.
    world.xmppServer().on("game:iq:joinactivetable", [](practice::ClientConnection&, const practice::Element&) {});
    for (const auto& [kind, code] : tables) {
        SCOPED_TRACE(kind);
        world.game().seatManager().joinPublicTable(kind, code);
        ASSERT_TRUE(world.runUntil([this] { return !assignedTable().empty() && isAt(assignedTable()); }, 5));
        const std::string table = assignedTable();
        world.restart();
        ASSERT_TRUE(world.waitFor(kRejoinFailedText, kMaxWaitSeconds + 5));
        ASSERT_TRUE(world.runUntil([this] { return !world.shows(kRejoinFailedText); }, 5));
        world.tap(kPlayButton);
        world.run(0.5f);
        // Half a second after the tap, the server describes the old table again. From here on the
        // player has a table, and the started search must not replace it.
        world.pushFromTable("tableinfo", makeElement("type", kind) + makeElement("tablestate", "wait_for_players"));
        world.run(5);
        EXPECT_TRUE(isAt(table));
        returnToLobby();
    }
}

// The table of the last game has closed. So a rejected seat request also leads back to the lobby, where the error
// message must stay visible.
TEST_F(SeatRequest, RejectionMessageStaysVisibleWhenTheGameReturnsToTheLobby) {
    constexpr char kNoRoom[] = "There is no room at this table just now.";
    const struct {
        const char* name;
        const char* topic;
        std::function<void()> requestSeat;
        float seconds;
    } cases[] = {
        {"play again", "jointable", [this] { world.tap("AGAIN"); }, 3},
        {"an invitation", "invitereply", [this] { acceptInvitation(); }, 2},
    };
    for (const auto& [name, topic, requestSeat, seconds] : cases) {
        SCOPED_TRACE(name);
        engine::settings().setBool(keys::kAutoReplay, false);
        goToAResult();
        // Waits for the server to close the finished game while the result screen stays open. A
        // request made earlier would still have a table to fall back on.
        ASSERT_TRUE(world.runUntil([this] { return !world.game().table().currentGame(); }, 60));
        ASSERT_TRUE(isInGameScene());
        world.gameServer().refuseOnce(topic, kNoRoom);
        requestSeat();
        // Measures for up to 8 seconds, longer than any expected time. For the invitation, 1.7 to
        // 2.3 seconds pass, so a message cut off by the change to the lobby fails.
        EXPECT_NEAR(measureVisibleSeconds(kNoRoom, 8), seconds, 0.3f);
        EXPECT_TRUE(world.shows(kPlayButton));
    }
}

TEST_F(Rejoin, ReturnsToTheGameWhenTheFirstActiveTableCheckGetsNoReply) {
    goToAQuestion();
    const std::string table = assignedTable();
    // Holds only the first check, and the test does not answer it. The game can therefore return
    // only by asking again.
    const auto check = holdNextRequest("activetable");
    world.restart();
    ASSERT_TRUE(world.runUntil([&] { return check->connection != nullptr; }));
    EXPECT_TRUE(world.runUntil([&] { return isInGameScene() && isAt(table); }, kMaxWaitSeconds));
}

TEST_F(Rejoin, PlayButtonDoesNotReplaceARunningGameThatTheServerReportsLate) {
    goToAQuestion();
    const std::string table = assignedTable();
    // The first two checks are answered 9 seconds late, which leaves time for the lobby to appear
    // and its message to close before the game is reported.
    world.gameServer().setFaultMode({.probability = 1,
                                     .max_count = 2,
                                     .faults = {practice::Fault::DelayRequest},
                                     .topic = "game:iq:activetable",
                                     .min_request_delay_seconds = 9,
                                     .max_request_delay_seconds = 9});
    world.restart();
    ASSERT_TRUE(world.waitFor(kPlayButton, 10));
    ASSERT_TRUE(world.runUntil([this] { return !world.game().dialogs().findDialog(DialogSlot::Message); }, 6));
    world.tap(kPlayButton);
    // Twelve seconds exceed the 9-second delay, so the answer to a check sent before the tap
    // arrives within this time.
    world.run(12);
    EXPECT_TRUE(isInGameScene() && isAt(table));
}

TEST_F(Rejoin, ClosesAWebPageThatWasOpenedBeforeTheTableWasRestored) {
    const auto openPage = [this] {
        openWebView(world.gameServer().url("/help"));
        world.processUntilIdle();
        ASSERT_TRUE(WebViewLayer::current());
    };
    world.goToParty();
    const auto openTable = restartWithLateTable();
    openPage();
    openTable();
    EXPECT_FALSE(WebViewLayer::current());
    EXPECT_TRUE(world.shows("FINDING FRIENDS"));

    // The second half shows the opposite rule: a reconnect to the table where the page was opened
    // must leave the page alone.
    openPage();
    loseConnection();
    restoreConnection();
    expectPlayerAtTable();
    EXPECT_TRUE(WebViewLayer::current()) << "the player has opened this page at the same table";
}

TEST_F(Rejoin, ClosingTheKnowledgeMeterDoesNotGiveUpARestoredTournament) {
    world.gameServer().setGameplay({.tournament_start_delay_seconds = 300});
    world.game().seatManager().joinPublicTable("tournament", "open");
    ASSERT_TRUE(world.waitFor("JOINING TOURNAMENT", 5));
    const auto openTable = restartWithLateTable();
    world.tap("yq_rl_icon.png");
    ASSERT_TRUE(world.shows("KNOWLEDGE METER"));
    openTable();
    world.savePicture("tournament-behind-meter");
    // The table now lies behind the meter. The back key may close only the meter and must not
    // reach the tournament below.
    world.pressBack();
    EXPECT_FALSE(world.shows("KNOWLEDGE METER"));
    world.run(3);
    EXPECT_TRUE(world.shows("JOINING TOURNAMENT"));
    EXPECT_TRUE(isAtAssignedTable());
}

TEST_F(ResultScreen, StaysOpenWithoutItsCountdownWhenThePlayerLosesTheSeat) {
    goToAResult();
    world.gameServer().triggerEvent(practice::ServerEvent::RemovalFromTable);
    world.run(1);
    EXPECT_FALSE(world.shows("Next Round Will Start In"));
    // Twenty seconds leave room for a hidden countdown to run out and close the screen.
    world.run(20);
    EXPECT_TRUE(world.shows(kHomeButton));
}

// The server names only running games, so the game asks the table about the seat. The table then repeats its result.
TEST_F(ResultScreen, HomeButtonWorksWhenTheServerRejectsTheNextGame) {
    goToAResult();
    world.xmppServer().on("game:iq:activetable", "<query xmlns='game:iq:activetable'/>");
    rejectAllRequests("yarvel:iq:nextround");
    // The server keeps counting over the whole test, so the count is taken first. The exact
    // comparison below fails both without a rejoin request and with a repeated one.
    const int rejoins = world.requestCount("joinactivetable");
    world.game().table().standUpNextGame(assignedTable(), "online", "1");
    world.run(5);
    EXPECT_EQ(world.requestCount("joinactivetable"), rejoins + 1);
    world.tap(kHomeButton);
    expectIdleInLobby();
}

TEST_F(Invitation, AcceptingShowsAWaitingNoticeOnlyWhenThePlayerIsAtNoTable) {
    for (const bool hasTable : {true, false}) {
        if (hasTable) world.goToBidding();
        // Holding the reply keeps the invitation pending, so the notice can be checked. The
        // refusal at the end settles it before the next pass, which starts without a table.
        const auto reply = holdNextRequest("invitereply");
        acceptInvitation();
        ASSERT_TRUE(reply->connection);
        world.run(1);
        world.savePicture(hasTable ? "invitation-while-bidding" : "invitation-at-home");
        EXPECT_EQ(world.game().dialogs().findDialog(DialogSlot::Message) != nullptr, !hasTable);
        reply->connection.load()->refuse(reply->request,
                                         "<query xmlns='yarvel:iq:invitereply'><error>Full</error></query>");
        returnToLobby();
    }
}

// The server delays its reply to the request to leave the table.
TEST_F(DeepLink, TournamentLinkIsCancelledWhenThePlayerQuitsTheCurrentGame) {
    goToAQuestion();
    world.gameServer().setFaultMode({.probability = 1,
                                     .faults = {practice::Fault::DelayRequest},
                                     .topic = "yarvel:iq:leavetable",
                                     .min_request_delay_seconds = 3,
                                     .max_request_delay_seconds = 3});
    followLink({{"tournament", "start:open"}});
    world.run(0.5f);
    world.pressBack();
    world.run(0.5f);
    world.tap("Yes");
    ASSERT_TRUE(world.waitFor(kHomeButton, 5)) << "the result screen must open after quitting";
    // The delayed reply has arrived by now. If the link were still waiting, it would have these
    // seconds to seat the player, and the id below would not be empty.
    world.run(3);
    EXPECT_EQ(assignedTable(), "");
    returnToLobby();
    expectIdleInLobby();
}

// The server delays its reply to the request to leave the table, so the next question arrives first.
TEST_F(Invitation, AcceptingReturnsThePlayerToAGameThatWasJustQuit) {
    // Robots answer within 1.5 seconds, so the game moves on during the 3-second delay, and 20
    // questions keep it from ending early.
    world.gameServer().setGameplay(
        {.min_robot_answer_seconds = 1, .max_robot_answer_seconds = 1.5, .max_questions_per_game = 20});
    const auto acceptInvitationToGame = [this] {
        world.gameServer().triggerEvent(practice::ServerEvent::InvitationToRunningGame);
        world.run(1.2f);
        world.tap("acceptbtn.png");
    };
    acceptInvitationToGame();
    ASSERT_TRUE(world.runUntil([this] { return isInGameScene() && isAt(assignedTable()); }, 20));
    world.run(3);
    world.gameServer().setFaultMode({.probability = 1,
                                     .faults = {practice::Fault::DelayRequest},
                                     .topic = "yarvel:iq:leavetable",
                                     .min_request_delay_seconds = 3,
                                     .max_request_delay_seconds = 3});
    world.pressBack();
    world.run(0.5f);
    world.tap("Yes");
    // The invitation is accepted about 1.2 seconds after quitting, while the reply to the leave
    // request is still outstanding. That late reply must not remove the player again.
    acceptInvitationToGame();
    world.run(14);
    EXPECT_TRUE(isInGameScene() && isAt(assignedTable()));
}

TEST_F(DeepLink, OpensThePartyWhenTheActiveTableCheckFails) {
    for (const auto fault : {practice::Fault::RefuseWithoutEffect, practice::Fault::IgnoreRequest}) {
        SCOPED_TRACE(fault == practice::Fault::IgnoreRequest ? "no replies" : "rejections");
        // The high limit makes the fault hit repeated checks too, so the link cannot simply wait
        // for a later one to succeed.
        world.gameServer().setFaultMode(
            {.probability = 1, .max_count = 1000, .faults = {fault}, .topic = "game:iq:activetable"});
        world.restart();
        followLink({{"message", "1111"}});
        ASSERT_TRUE(world.runUntil([this] { return world.game().screen().runningLobby() != nullptr; }, 10));
        EXPECT_TRUE(world.waitFor("Joining party . . .", 6));
        EXPECT_TRUE(world.runUntil([this] { return isAtParty("1111"); }, 5));
        world.gameServer().setFaultMode({});
        returnToLobby();
    }
}

TEST_F(DeepLink, OpensAPageWhenTheActiveTableCheckFails) {
    world.gameServer().setFaultMode({.probability = 1,
                                     .max_count = 1000,
                                     .faults = {practice::Fault::RefuseWithoutEffect},
                                     .topic = "game:iq:activetable"});
    world.restart();
    followLink({{"openweb", "internal"}, {"url", world.gameServer().url("/help")}});
    EXPECT_TRUE(world.runUntil([] { return WebViewLayer::current() != nullptr; }, 20));
}

TEST_F(DeepLink, PageWaitsForTheEndOfTheGameEvenIfTheActiveTableCheckIsSlow) {
    goToAQuestion();
    const auto check = holdNextRequest("activetable");  // The game asks again after some seconds.
    world.gameServer().setMessageDelays(1);
    world.restart();
    followLink({{"openweb", "internal"}, {"url", world.gameServer().url("/help")}});
    ASSERT_TRUE(world.runUntil([this] { return isInGameScene() && isAtAssignedTable(); }, 20));
    // The page is due only once the player has left the game, although the held check has not been
    // answered.
    returnToLobby();
    EXPECT_TRUE(world.runUntil([] { return WebViewLayer::current() != nullptr; }, 5));
}

TEST_F(Rejoin, WaitingNoticeDoesNotCoverTheQuestionWhenTheActiveTableCheckFails) {
    goToAQuestion();
    const std::string table = assignedTable();
    world.gameServer().setFaultMode({.probability = 1,
                                     .max_count = 1000,
                                     .faults = {practice::Fault::RefuseWithoutEffect},
                                     .topic = "game:iq:activetable"});
    world.gameServer().disconnect();
    // The question stays on screen during this short disconnection, so a notice lasting 0.2
    // seconds or more would count as covering it.
    EXPECT_LT(measureVisibleSeconds("Joining active game", 10), 0.2f);
    world.gameServer().setFaultMode({});
    EXPECT_TRUE(world.runUntil(
        [&] {
            // The scene and the table id can look right while the return is still under way, so
            // the seat state must also report that it has finished.
            return isInGameScene() && isAt(table) && !world.game().table().seatState().isJoiningOrReturningToTable();
        },
        15));
}

}  // namespace
