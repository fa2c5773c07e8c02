// Tests the notices and the possible actions while the game waits for the server to report the player's current seat.

#include "controller/flow/navigation.h"
#include "controller/overlays/panels.h"
#include "seat_test.h"

namespace {

// The player has paid a stake for the running game, so the game must always return to it.
TEST_F(Rejoin, PlayButtonAndBackKeyDoNotGiveUpTheRunningGameAfterARestart) {
    // The third action presses the back key three seconds after the tap on Play, so the key meets
    // a request that is already under way.
    const std::function<void()> actions[] = {
        [this] { world.tap(kPlayButton); },
        [this] { world.pressBack(); },
        [this] {
            world.tap(kPlayButton);
            world.run(3);
            world.pressBack();
        },
    };
    // Two kinds of failure and three actions make six runs, and each run plays a new game up to a
    // question first.
    for (const bool losesReply : {true, false}) {
        for (const auto& act : actions) {
            goToAQuestion();
            const std::string table = world.gameServer().playerInfo().table;
            // The cast to void gives both branches the same type. It also drops the handle, so the
            // held request can never be answered from here and only a new request from the game
            // can succeed.
            losesReply ? void(holdNextRequest("activetable")) : rejectRequests("activetable", 4);
            restartToLobby();
            act();
            // The client and the server are checked separately. A game that quietly took a new
            // seat would show a different table here, or change the server's entry below.
            EXPECT_TRUE(world.runUntil([&] { return world.game().table().isCurrentTable(table); }, kMaxWaitSeconds));
            EXPECT_EQ(world.gameServer().playerInfo().table, table);
            // The next run starts from the game selection, so this one has to give up its table
            // first.
            world.game().seatManager().leaveShownTableIfAny();
            world.game().navigation().goBackToGameSelection();
            ASSERT_TRUE(world.waitFor(kPlayButton, 5));
            world.run(2);
        }
    }
}

TEST_F(Rejoin, FailedRejoinShowsAnErrorAndReturnsToTheGameSelection) {
    for (const bool ignoresRequests : {true, false}) {
        SCOPED_TRACE(ignoresRequests ? "no reply" : "rejection");
        world.goToParty();
        if (ignoresRequests) {
            world.xmppServer().on("game:iq:joinactivetable", "");
        } else {
            rejectAllRequests("game:iq:joinactivetable");
        }
        restartToLobby();
        // The notice must be seen once before the failure. Otherwise the later checks that it is
        // gone would also pass if it had never opened.
        ASSERT_TRUE(isNoticeShown());
        world.savePicture("rejoining");
        EXPECT_TRUE(world.waitFor(kRejoinFailedText, kMaxWaitSeconds));
        world.run(2);
        EXPECT_TRUE(world.shows(kRejoinFailedText));
        world.savePicture("not-joined");
        // One check per second also catches a notice that a late retry opens only for a moment.
        // The counter starts at 0, so "after 0 s" means the check after the first second.
        for (int seconds = 0; seconds < 30; ++seconds) {
            world.run(1);
            EXPECT_FALSE(isNoticeShown()) << "after " << seconds << " s";
        }
        // A failed rejoin must not block the Play button. The second pass calls goToParty() again,
        // so the player leaves the table at the end.
        world.tap(kPlayButton);
        EXPECT_TRUE(world.runUntil([this] { return isAtAssignedTable(); }, 10));
        world.pressBack();
        world.run(3);
    }
}

TEST_F(Rejoin, FailedRejoinAfterATapOnPlayReturnsToTheGameSelection) {
    for (const bool ignoresRequests : {false, true}) {
        SCOPED_TRACE(ignoresRequests ? "no reply" : "rejection");
        // The reply accepts the seat at kLateTable, but the test never pushes that table. The
        // active table check then names the same table, so the game tries to rejoin it and meets
        // the failure chosen below.
        world.xmppServer().on("yarvel:iq:jointable",
                              [](practice::ClientConnection& connection, const practice::Element& request) {
                                  connection.answer(request, "<query xmlns='yarvel:iq:jointable'/>", kLateTable);
                              });
        world.xmppServer().on("game:iq:activetable",
                              "<query xmlns='game:iq:activetable'>" + makeElement("table", kLateTable) + "</query>");
        if (ignoresRequests) {
            world.xmppServer().on("game:iq:joinactivetable", "<query xmlns='game:iq:joinactivetable'/>");
        } else {
            rejectAllRequests("game:iq:joinactivetable");
        }
        world.tap(kPlayButton);
        EXPECT_TRUE(world.waitFor(kRejoinFailedText, kMaxWaitSeconds));
        world.run(5);
        // EXPECT records each bad second and goes on, so the output shows how long a wrong screen
        // lasted. The second pass starts from this same lobby without a restart.
        for (int seconds = 0; seconds < 30; ++seconds) {
            world.run(1);
            EXPECT_TRUE(world.shows(kPlayButton) && !isNoticeShown()) << "after " << seconds << " s";
        }
    }
}

// The player waits for the new table at the previous one, where no notice covers the screen.
TEST_F(Rejoin, WaitingNoticeClosesWhenThePartyOfAnInvitationDoesNotReply) {
    world.goToMatchMaking();
    const auto reply = holdNextRequest("invitereply");
    acceptInvitation();
    // The address of the party is read from the held request below, so the request must have
    // arrived by now.
    ASSERT_TRUE(reply->connection);
    // The server reports the party that the player has just accepted as the current seat. Both
    // handlers must be in place before the acceptance is sent, because it can make the game ask at
    // once.
    world.xmppServer().on("game:iq:activetable", "<query xmlns='game:iq:activetable'>" +
                                                     makeElement("table", reply->request.attribute("to")) + "</query>");
    world.xmppServer().on("game:iq:joinactivetable", "<query xmlns='game:iq:joinactivetable'/>");
    reply->answer("<query xmlns='yarvel:iq:invitereply'><accept>yes</accept></query>");
    world.run(14);
    world.pressBack();
    // The question appears only on some screens, so the test accepts both ways of leaving.
    if (world.shows("Yes")) world.tap("Yes");
    EXPECT_TRUE(world.waitFor(kRejoinFailedText, 5));
    world.run(5);
    EXPECT_TRUE(world.shows(kPlayButton) && !isNoticeShown());
}

TEST_F(Rejoin, PlayButtonStartsASearchWhenTheActiveTableCheckGetsNoReply) {
    // The handler drops every check, repeated ones too, so the notice can only close when the game
    // itself stops waiting.
    world.xmppServer().on("game:iq:activetable", [](practice::ClientConnection&, const practice::Element&) {});
    restartToLobby();
    ASSERT_TRUE(world.runUntil([this] { return !isNoticeShown(); }, kMaxWaitSeconds));
    EXPECT_FALSE(world.shows(kRejoinFailedText)) << "there was no active game";
    world.tap(kPlayButton);
    EXPECT_TRUE(world.waitFor("FINDING PLAYERS", 10));
}

TEST_F(Rejoin, LobbyShowsANoticeWhileTheActiveTableCheckIsPending) {
    for (const double delay : {0, 4, 7}) {
        SCOPED_TRACE(testing::Message() << delay << " s delay");
        const auto check = holdNextRequest("activetable");
        // Only the request for the game configuration is delayed. Equal limits make the delay
        // exact, so the notice is tested with the configuration arriving after 0, 4 and 7 seconds
        // while the check stays unanswered.
        world.gameServer().setFaultMode({.probability = 1,
                                         .faults = {practice::Fault::DelayRequest},
                                         .topic = "game:iq:getgameconfig",
                                         .min_request_delay_seconds = delay,
                                         .max_request_delay_seconds = delay});
        world.restart();
        ASSERT_TRUE(world.waitFor(kPlayButton, 15));
        world.run(0.8f);
        EXPECT_TRUE(world.shows("Checking for any previous games"));
    }
}

// The server has granted a seat, but the connection is lost before its reply arrives. After the login, each reply takes
// six seconds.
TEST_F(Rejoin, SucceedsOverASlowConnection) {
    world.gameServer().setMessageDelays(5);
    world.tap(kPlayButton);
    // The seat exists on the server as soon as this condition holds, while the delayed reply is
    // still on its way. Disconnecting at this moment leaves the client without knowledge of its
    // seat.
    ASSERT_TRUE(world.runUntil([this] { return !assignedTable().empty(); }, 5));
    world.gameServer().disconnect();
    world.gameServer().setMessageDelays(0);
    world.gameServer().setFaultMode({.probability = 1,
                                     .max_count = 100,
                                     .faults = {practice::Fault::DelayRequest},
                                     .min_request_delay_seconds = 6,
                                     .max_request_delay_seconds = 6});
    // This wait is meant to run out: it gives the rejoin 16 seconds and fails if the error appears
    // in that time. Two replies in a row already take 12 of them.
    EXPECT_FALSE(world.waitFor(kRejoinFailedText, 16));
    EXPECT_TRUE(isAtAssignedTable());
}

TEST_F(DeepLink, OpensThePartyWhenTheServerRejectsEveryRejoinRequest) {
    goToAQuestion();
    rejectAllRequests("game:iq:joinactivetable");
    restartToLobby();
    followLink({{"message", "1111"}});
    EXPECT_TRUE(world.runUntil([this] { return isAtParty("1111"); }, kMaxWaitSeconds));
}

TEST_F(Rejoin, GameStaysOpenWhileTheServerRejectsTheRejoinRequests) {
    goToAQuestion();
    rejectRequests("joinactivetable", 7);
    world.gameServer().disconnect();
    for (int seconds = 0; seconds < 25; ++seconds) {
        world.run(1);
        ASSERT_TRUE(isInGameScene()) << "after " << seconds << " s";
    }
    EXPECT_FALSE(isNoticeShown());
    // Seven rejected requests and the first accepted one make 8.
    EXPECT_TRUE(world.runUntil([this] { return world.requestCount("joinactivetable") == 8; }, 60));
    EXPECT_TRUE(isAtAssignedTable());
}

TEST_F(DeepLink, OpensThePartyDialogOnlyAfterThePlayerLeavesTheCurrentGame) {
    world.goToBidding();
    world.restart();
    followLink({{"create_party", "1"}});
    ASSERT_TRUE(world.waitFor("BID NOW", 10));
    world.run(2);
    // The link has to wait while the game is running, but it must not be lost: the same dialog is
    // expected after the player quits.
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Party));
    world.pressBack();
    world.tap("Yes");
    world.run(3);
    EXPECT_TRUE(world.game().dialogs().findDialog(DialogSlot::Party))
        << "the link must be followed after leaving the game";
}

// Otherwise the party dialog would replace the pop-up at once.
TEST_F(DeepLink, OpensThePartyDialogBeforeAPopUpThatWaitsForTheEndOfTheGame) {
    goToAQuestion();
    followLink({{"create_party", "1"}});
    world.gameServer().triggerEvent(practice::ServerEvent::Popup);
    quitTable();
    world.run(2);
    world.pressBack();  // closes the result
    // The pop-up is checked each time the condition is evaluated, before the dialog, so a pop-up
    // that comes first is reported even if the dialog opens later.
    EXPECT_TRUE(world.runUntil(
        [this] {
            EXPECT_FALSE(world.shows("The owl says hello."));
            return world.game().dialogs().findDialog(DialogSlot::Party) != nullptr;
        },
        10));
}

TEST_F(Invitation, IsShownAgainAfterThePlayerRejoinsTheRunningGame) {
    goToAQuestion();
    const std::string table = world.gameServer().playerInfo().table;
    // This check belongs to the restart and is never answered. The second hold is set only after
    // the restart, so that it catches the repeated check.
    const auto lost = holdNextRequest("activetable");
    restartToLobby();
    const auto check = holdNextRequest("activetable");
    acceptInvitation();
    ASSERT_TRUE(world.runUntil([&] { return check->connection != nullptr; }, 10));
    world.run(1);
    ASSERT_FALSE(world.shows("acceptbtn.png"));
    // The answer names the table from before the restart, so the running game takes precedence and
    // the invitation has to be offered again afterwards.
    check->answer("<query xmlns='game:iq:activetable'>" + makeElement("table", table) + "</query>");
    ASSERT_TRUE(world.runUntil([&] { return isInGameScene() && isAtAssignedTable(); }, 10));
    EXPECT_EQ(world.gameServer().playerInfo().table, table);
    ASSERT_TRUE(world.waitFor("acceptbtn.png", 3));
    world.run(1);
    world.savePicture("invitation-again");
    world.tap("acceptbtn.png");
    EXPECT_TRUE(world.runUntil([this] { return isAtParty("1111"); }, 10));
}

TEST_F(DeepLink, PartyLinkIsNotCancelledByTapsDuringTheSceneChange) {
    goToAQuestion();
    world.pressBack();
    world.run(0.5f);
    // The position is stored while the button is visible, because the later tap goes to plain
    // coordinates. It lands 0.75 seconds after the link (0.3 + 0.45), with the game scene still
    // shown.
    const engine::Vec2 yes = engine::TestStage::centerOf(*on_screen::find("Yes"));
    followLink({{"message", "1111"}});
    world.run(0.3f);
    ASSERT_TRUE(isInGameScene());
    world.pressBack();
    world.run(0.45f);
    ASSERT_TRUE(isInGameScene());
    world.tapAt(yes);
    EXPECT_TRUE(world.runUntil([this] { return isAtParty("1111"); }, 10));
}

TEST_F(LeaveTableRequest, IsRepeatedAfterARejectionWhileAnInvitationIsPending) {
    goToAQuestion();
    const auto reply = holdNextRequest("invitereply");
    acceptInvitation();
    ASSERT_TRUE(reply->connection);
    world.pressBack();
    // The refusal must be prepared before the tap that sends the request. After it and the failed
    // invitation, the player still has the old seat on the server, so only a repeated request can
    // empty the entry.
    world.gameServer().refuseOnce("leavetable", "Busy");
    world.tap("Yes");
    world.run(1);
    reply->connection.load()->refuse(reply->request,
                                     "<query xmlns='yarvel:iq:invitereply'><error>Full</error></query>");
    EXPECT_TRUE(world.runUntil([this] { return world.gameServer().playerInfo().table.empty(); }, 10));
}

TEST_F(SeatRequest, DoesNotOpenTheEnergyStoreWhileEnergyMayStillBeRefunded) {
    world.goToMatchMaking();
    world.gameServer().setEnergy(0);
    world.run(1);
    // The back key triggers both requests, so both are prepared first. With the leave request
    // refused and the check unanswered, the game cannot know yet whether it gets the energy back.
    world.gameServer().refuseOnce("leavetable", "Busy");
    const auto check = holdNextRequest("activetable");
    world.pressBack();
    ASSERT_TRUE(world.runUntil([&] { return check->connection != nullptr; }, 5));
    world.run(1);
    world.tap(kPlayButton);
    world.run(3);
    EXPECT_FALSE(world.game().panels().isPanelOpen(PanelKind::EnergyStore));
}

}  // namespace
