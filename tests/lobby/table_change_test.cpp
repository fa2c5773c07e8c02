// Tests the change from a table, or from a pending seat request, to another table or back to the same one.

#include "controller/flow/navigation.h"
#include "controller/play/party.h"
#include "seat_test.h"

using practice::Fault;

namespace {

// Two seat requests overlap here: Play sends the first, Back cancels it, and a party challenge
// needs the second. The game keeps the second back until the first has been answered, so the two
// replies cannot be confused.
TEST_F(TableChange, ReplyToACancelledSeatRequestIsNotMistakenForTheNextReply) {
    // The hold must be in place before the action that sends the request. Its connection stays
    // null until the request reaches the server; from then on, the test decides when to answer and
    // with which table.
    const auto first = holdNextRequest("jointable");
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([&] { return first->connection != nullptr; }, 5));
    world.pressBack();
    const auto second = holdNextRequest("jointable");
    world.game().party().sendPartyChallenge({"anna@quiz.test"});
    world.run(1);
    EXPECT_EQ(second->connection, nullptr) << "the game must not send a second request before the first reply";
    // The server still grants the cancelled seat and even describes its table. The game must not
    // enter that table, so currentGame() stays null, but this reply is what releases the second
    // request.
    first->connection.load()->answer(first->request, "<query xmlns='yarvel:iq:jointable'/>", kLateTable);
    first->connection.load()->push("<query xmlns='yarvel:iq:tableinfo'><type>public</type></query>", kLateTable);
    ASSERT_TRUE(world.runUntil([&] { return second->connection != nullptr; }, 5));
    EXPECT_EQ(world.game().table().currentGame(), nullptr);
    EXPECT_EQ(world.requestCount("invitefriend"), 0);
    second->connection.load()->answer(second->request, "<query xmlns='yarvel:iq:jointable'/>", kPartyTable);
    pushWaitingTable(*second->connection, kPartyTable);
    EXPECT_TRUE(world.game().table().isCurrentTable(kPartyTable));
    // The invitation to the friend goes out only once the party table is known. That is why the
    // count was still 0 after the first reply and is 1 now.
    EXPECT_EQ(world.requestCount("invitefriend"), 1);
}

// On a slow connection, the reply to the Play button arrives after the player has followed a link.
TEST_F(TableChange, LateReplyToThePlayButtonDoesNotRemoveThePlayerFromAParty) {
    const auto play = holdNextRequest("jointable");
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([&] { return play->connection != nullptr; }, 5));
    followLink({{"message", "1111"}});
    ASSERT_TRUE(world.runUntil([this] { return isAtParty("1111"); }));
    // Both the reply and the table description name the table of the Play button. Neither may move
    // a player who is already at the party.
    play->connection.load()->answer(play->request, "<query xmlns='yarvel:iq:jointable'/>", kLateTable);
    pushWaitingTable(*play->connection, kLateTable);
    EXPECT_TRUE(isAtParty("1111"));
    EXPECT_TRUE(world.shows("FINDING FRIENDS"));
}

TEST_F(Invitation, LateMessageFromThePreviousTableDoesNotReplaceTheParty) {
    world.goToMatchMaking();
    // Must be read before the invitation is accepted, because afterwards the server reports the
    // party as the player's table.
    const std::string before = world.gameServer().playerInfo().table;
    acceptInvitation();
    ASSERT_TRUE(world.runUntil([this] { return isAtParty("1111"); }));
    pushWaitingTable(world.xmppServer().waitForLogin(), before);
    EXPECT_TRUE(isAtParty("1111"));
    EXPECT_TRUE(world.shows("FINDING FRIENDS"));
}

TEST_F(Invitation, LeadsToThePartyWhileThePreviousTableStillSendsMessages) {
    world.goToMatchMaking();
    const auto reply = holdNextRequest("invitereply");
    acceptInvitation();
    ASSERT_TRUE(reply->connection);
    // Two messages from the old table arrive between the acceptance and its reply: a waiting-room
    // description, then its end. The first must not be taken for the new table, and the second
    // must not abort the change.
    pushWaitingTable(*reply->connection, world.gameServer().playerInfo().table);
    world.pushFromTable("tableupdate", makeElement("kill", ""));
    // The held request is addressed to the new table, so its "to" attribute supplies the sender
    // for the description that follows.
    const std::string next = reply->request.attribute("to");
    reply->answer("<query xmlns='yarvel:iq:invitereply'><accept>yes</accept></query>");
    pushWaitingTable(*reply->connection, next);
    EXPECT_TRUE(world.game().table().isCurrentTable(next));
}

// After a restart, the player has not seen the current table yet. So a request for another table must not cancel the
// return to the current table.
TEST_F(Rejoin, SeatRequestDuringTheRejoinDoesNotReplaceTheCurrentTable) {
    const auto rejoin = restartAtParty();
    const std::string before = world.gameServer().playerInfo().table;
    world.game().seatManager().joinPublicTable("public", "");
    // Leaves time for the seat request to take effect, if it wrongly could, before the old table
    // describes itself and completes the rejoin.
    world.run(2);
    pushWaitingTable(*rejoin->connection, before);
    EXPECT_TRUE(world.game().table().isCurrentTable(before));
    // Also checks the server's view: the client could show the old table while its seat had
    // already moved.
    EXPECT_EQ(world.gameServer().playerInfo().table, before);
}

TEST_F(Rejoin, LateMessageAfterAFailedRejoinDoesNotCancelTheNextSeatRequest) {
    const auto rejoin = restartAtParty();
    // The test leaves the rejoin unanswered until the game reports the failure. Only then is the
    // player free to ask for another seat.
    ASSERT_TRUE(world.waitFor(kRejoinFailedText, kMaxWaitSeconds));
    const auto join = holdNextRequest("jointable");
    world.game().seatManager().joinPublicTable("public", "");
    ASSERT_TRUE(world.runUntil([&] { return join->connection != nullptr; }, 5));
    // The old table describes itself while the new request is pending. This must neither count as
    // the answer to that request nor make the game leave a table, so the final count of leave
    // requests is 0.
    pushWaitingTable(*join->connection, world.gameServer().playerInfo().table);
    join->connection.load()->answer(join->request, "<query xmlns='yarvel:iq:jointable'/>", kLateTable);
    pushWaitingTable(*join->connection, kLateTable);
    EXPECT_TRUE(world.game().table().isCurrentTable(kLateTable));
    EXPECT_EQ(world.requestCount("leavetable"), 0);
}

TEST_F(Invitation, AcceptingSendsNothingWhenThePlayerIsAlreadyJoiningTheSameParty) {
    // Triggers the event directly, so that the invitation is still open when the join request goes
    // out. The player then taps the accept button while the request for the same party is
    // unanswered.
    world.gameServer().triggerEvent(practice::ServerEvent::Invitation);
    world.run(1);
    const auto join = holdNextRequest("jointable");
    world.game().seatManager().joinPublicTable("party", "1111");
    ASSERT_TRUE(world.runUntil([&] { return join->connection != nullptr; }, 5));
    world.tap("acceptbtn.png");
    join->connection.load()->answer(join->request, "<query xmlns='yarvel:iq:jointable'/>", kPartyTable);
    pushWaitingTable(*join->connection, kPartyTable);
    EXPECT_TRUE(world.game().table().isCurrentTable(kPartyTable));
    // Counts cannot be negative, so a sum of 0 means that neither kind of request was sent.
    EXPECT_EQ(world.requestCount("invitereply") + world.requestCount("leavetable"), 0);
}

TEST_F(Invitation, AcceptingReplacesThePublicWaitingRoomWithTheParty) {
    world.goToMatchMaking();
    const auto reply = holdNextRequest("invitereply");
    acceptInvitation();
    ASSERT_TRUE(reply->connection);
    reply->answer("<query xmlns='yarvel:iq:invitereply'><accept>yes</accept></query>");
    // The reply only confirms the acceptance. The type, state and code of the party come with this
    // description, which must turn the public waiting room into the party's one.
    reply->connection.load()->push(
        "<query xmlns='yarvel:iq:tableinfo'><type>party</type><tablestate>wait_for_players</tablestate>"
        "<table_invite_password>1111</table_invite_password></query>",
        reply->request.attribute("to"));
    world.run(3);
    EXPECT_TRUE(world.shows("FINDING FRIENDS"));
    EXPECT_TRUE(world.shows("PARTY CODE"));
    EXPECT_FALSE(world.shows("FINDING PLAYERS"));
}

TEST_F(DeepLink, JoinsThePartyOnlyOnceWhenTheServersReplyIsDelayed) {
    goToAQuestion();
    // Getting to a question can already have sent join requests, so only the increase is checked.
    // A request repeated because of the delay would give joins + 2.
    const int joins = world.requestCount("jointable");
    enableFault(Fault::DelayRequest);
    followLink({{"message", "1111"}});
    EXPECT_TRUE(world.runUntil([this] { return isAtParty("1111"); }));
    // Runs on after the arrival, so that a late repetition would still be counted and a second
    // table change would be noticed.
    world.run(3);
    EXPECT_TRUE(isAtParty("1111"));
    EXPECT_EQ(world.requestCount("jointable"), joins + 1);
    EXPECT_TRUE(world.shows("FINDING FRIENDS"));
}

TEST_F(DeepLink, LinkFollowedOfflineAtAnotherTableOpensThePartyAfterReconnecting) {
    // Both passes use the same world, so the second one starts from the party that the first one
    // reached.
    for (const bool fromGame : {true, false}) {
        SCOPED_TRACE(fromGame ? "game" : "waiting room");
        if (fromGame) {
            goToAQuestion();
        } else {
            world.goToParty();
        }
        reconnectWithLink({{"message", "1111"}});
        EXPECT_TRUE(world.runUntil([this] { return isAtParty("1111"); }));
        world.run(2);
        EXPECT_TRUE(world.shows("FINDING FRIENDS"));
    }
}

TEST_F(DeepLink, JoinsNoPartyUntilTheServerAnswersTheRejoinRequest) {
    world.goToParty("1111");
    // The restart itself triggers the rejoin request, so the hold has to be set up before it.
    const auto rejoin = holdNextRequest("joinactivetable");
    world.restart();
    followLink({{"message", "1234"}});
    // Waits for both conditions: the server has the rejoin request, and the lobby is visible. From
    // here on, only the missing answer can keep the link from being followed.
    ASSERT_TRUE(world.runUntil([&] { return rejoin->connection && world.shows(kPlayButton); }));
    world.run(1);
    EXPECT_EQ(world.requestCount("jointable"), 1);  // the request before the restart
}

// The connection ends before the reply arrives. The server may or may not have processed the request.
TEST_F(DeepLink, GetsOnlyOneSeatWhenTheServersReplyIsLost) {
    // The seed is part of the trace, so a failing pass can be repeated on its own.
    for (const int seed : {1, 2, 3, 4}) {
        SCOPED_TRACE(testing::Message() << "seed " << seed);
        // Seat events of the previous pass would otherwise be included in the count below, which
        // expects exactly one.
        world.gameServer().clearHistory();
        world.gameServer().setFaultMode(
            {.probability = 1, .faults = {Fault::EndStream}, .seed = static_cast<unsigned>(seed)});
        followLink({{"message", "1111"}});
        EXPECT_TRUE(world.runUntil([this] { return isAtParty("1111"); }));
        world.run(2);
        EXPECT_TRUE(isAtParty("1111"));
        // Counts on the server's side. After the connection has ended, the client cannot know
        // whether its request was processed, and asking again must not lead to a second seat.
        EXPECT_EQ(world.gameServer().seatEvents().size(), 1u);
        // Gives up the seat, so that the next seed starts without one.
        world.tap(kBackButton);
        world.tap("Yes");
        world.run(2);
    }
}

TEST_F(Invitation, DoesNotEndTheCurrentGameWhenThePartyIsFull) {
    goToAQuestion();
    const std::string table = world.gameServer().playerInfo().table;
    world.gameServer().refuseOnce("invitereply", "Full");
    acceptInvitation();
    world.run(0.5f);
    world.savePicture("error-over-question");
    // The refusal appears while the question is still on the screen. The checks two seconds later
    // make sure that the error does not end the game after a delay.
    EXPECT_THAT(world.texts(), testing::Contains(testing::HasSubstr("Full")));
    world.run(2);
    EXPECT_TRUE(isInGameScene());
    EXPECT_TRUE(world.game().table().isCurrentTable(table));
}

TEST_F(Invitation, WithdrawnInvitationReturnsThePlayerFromThePartyToTheLobby) {
    acceptInvitation();
    ASSERT_TRUE(isAtParty("1111"));
    // The player is already seated when the invitation is withdrawn, so closing a dialog is not
    // enough: the game has to leave the party.
    world.gameServer().triggerEvent(practice::ServerEvent::InvitationWithdrawn);
    expectIdleInLobby();
}

TEST_F(DeepLink, TournamentLinkClosesTheBiddingPageOfTheCurrentGame) {
    world.goToBidding();
    followLink({{"tournament", "start:open"}});
    world.run(1);
    EXPECT_TRUE(world.shows("STARTING TOURNAMENT"));
    // The new text alone would not reveal a bidding page that stayed open along with it.
    EXPECT_FALSE(world.shows("BID NOW"));
}

TEST_F(DeepLink, JoinsNoPartyUntilTheServerAnswersTheActiveTableCheck) {
    const auto check = holdNextRequest("activetable");
    world.gameServer().disconnect();
    // The check is sent after the connection is restored, hence the long limit of 20 seconds.
    ASSERT_TRUE(world.runUntil([&] { return check->connection != nullptr; }, 20));
    followLink({{"message", "1111"}});
    // Four seconds without a join request show that the link is waiting for the answer. Once the
    // answer arrives, the party must be reached within two seconds.
    world.run(4);
    EXPECT_EQ(world.requestCount("jointable"), 0);
    check->answer("<query xmlns='game:iq:activetable'/>");
    EXPECT_TRUE(world.runUntil([this] { return isAtParty("1111"); }, 2));
}

TEST_F(Rejoin, ReturnsToTheGameWhenThePartyOfAnAcceptedInvitationIsFull) {
    goToAQuestion();
    const std::string table = world.gameServer().playerInfo().table;
    // Taken before the connection is lost, so that any later rejoin request raises the count above
    // this value.
    const auto rejoins = world.requestCount("joinactivetable");
    const auto check = holdNextRequest("activetable");
    world.gameServer().disconnect();
    ASSERT_TRUE(world.runUntil([&] { return check->connection != nullptr; }, 20));
    const auto reply = holdNextRequest("invitereply");
    acceptInvitation();
    // The acceptance waits for the check in the same way as a party link does. It is sent only
    // after the answer below.
    EXPECT_FALSE(reply->connection);
    check->answer("<query xmlns='game:iq:activetable'/>");
    ASSERT_TRUE(world.runUntil([&] { return reply->connection != nullptr; }, 5));
    reply->connection.load()->refuse(reply->request,
                                     "<query xmlns='yarvel:iq:invitereply'><error>Full</error></query>");
    // The refusal leaves the player without a party, so the game must ask for its former table
    // again rather than stay in the lobby.
    EXPECT_TRUE(world.runUntil([&] { return world.requestCount("joinactivetable") > rejoins; }, 5));
    EXPECT_TRUE(world.game().table().isCurrentTable(table));
}

// Pairs a state sent by the server with a text that proves which scene the game chose for it: the
// waiting room or the question.
struct NewTable {
    const char* state;
    const char* visibleText;  // a text that is shown at this table
};
constexpr NewTable kNewTables[] = {{"wait_for_players", "FINDING FRIENDS"}, {"handle_answers", "Who won?"}};

// Builds a complete table description with two players and a question, whatever the state is. The
// own player is "not-playing" and Zoe is "playing", so during a game the own player has to wait
// for the next round.
std::string makeTableDescription(const char* state, const std::string& ownId, const char* gameType = "party") {
    const auto player = [](const std::string& id, const std::string& name, const char* is) {
        return makeElement(
            "player", makeElement("playerid", id) + makeElement("playername", name) + makeElement("player_state", is));
    };
    std::string options;
    for (const char* text : {"Kites", "Owls"}) options += makeElement("option", makeElement("text", text));
    return "<query xmlns='yarvel:iq:tableinfo'>" + makeElement("type", gameType) + makeElement("tablestate", state) +
           player(ownId, "Me", "not-playing") + player("zoe@elsewhere.test", "Zoe", "playing") +
           makeElement("question", makeElement("id", "q9") + makeElement("question", "Who won?") +
                                       makeElement("timeout", "20000") + makeElement("totaltimeout", "20000") +
                                       makeElement("utc_timeout", "4000000000") + options) +
           "</query>";
}

// The old table reports its end during the change, or not at all.
TEST_F(Invitation, ShowsTheNewTableAndItsPlayersWhenAcceptedDuringAGame) {
    // Answers these requests here, because the practice server does not know the new seat.
    world.xmppServer().on("yarvel:iq:nextround", "");
    // Covers four combinations: two ways for the old table to behave, times two states of the new
    // one. All of them share one world, so each pass has to end in the lobby.
    for (const bool oldTableCloses : {false, true}) {
        for (const auto& [state, visibleText] : kNewTables) {
            SCOPED_TRACE(std::string(state) + (oldTableCloses ? " after the old table has closed" : ""));
            goToAQuestion();
            const auto reply = holdNextRequest("invitereply");
            acceptInvitation();
            ASSERT_TRUE(reply->connection);
            if (oldTableCloses) world.pushFromTable("tableupdate", makeElement("kill", ""));
            world.run(0.3f);
            const std::string table = reply->request.attribute("to");
            reply->answer("<query xmlns='yarvel:iq:invitereply'><accept>yes</accept></query>");
            reply->connection.load()->push(makeTableDescription(state, world.game().me().myBareJid()), table);
            EXPECT_TRUE(world.waitFor(visibleText, 5));
            EXPECT_TRUE(world.waitFor("Zoe", 2));
            // Compares two booleans. In the waiting room both must be false; in a running game
            // both must be true, because the own player joined in the middle of a round.
            EXPECT_EQ(world.waitFor("Watch till next round", 1), isInGameScene());
            world.savePicture(std::string("new-table-") + state);

            if (isInGameScene()) world.tap("Watch till next round");
            world.pressBack();
            world.tap("Yes");
            // Looks at the latest leave request only, since earlier ones may concern other tables.
            // It must go to the new table, not to the one where the game began.
            EXPECT_EQ(world.gameServer().receivedStanzas("leavetable").back().attribute("to"), table);
            world.game().navigation().goBackToGameSelection();
            ASSERT_TRUE(world.waitFor(kPlayButton, 5));
            world.run(3);
        }
    }
}

// A player who has accepted an invitation during a game receives such a description in the play scene.
TEST_F(TableChange, LeadsFromThePlaySceneToTheWaitingRoomWhenNoGameIsInProgress) {
    world.gameServer().setGameplay({.robot_count = 0});  // The practice server starts no game of its own.
    world.goToParty();
    practice::ClientConnection& connection = world.xmppServer().waitForLogin();
    const auto describeTable = [&](const char* state) {
        connection.push(makeTableDescription(state, world.game().me().myBareJid()), assignedTable());
    };
    // The last entry shows the rule for states that the game does not know: they count as no game
    // in progress.
    for (const char* state : {"wait_for_players", "results", "reset_table", "an unknown state"}) {
        SCOPED_TRACE(state);
        // Each pass first goes back to the play scene, because the change from there is what is
        // tested.
        describeTable("handle_answers");
        ASSERT_TRUE(world.waitFor("Who won?", 5));
        describeTable(state);
        EXPECT_TRUE(world.waitFor("FINDING FRIENDS", 5));
        // The text must stay visible for practically the whole five seconds. If the scene
        // flickered or changed again, the measured time would drop below 4.8.
        EXPECT_NEAR(measureVisibleSeconds("FINDING FRIENDS", 5), 5, 0.2f);
    }
}

TEST_F(TableChange, AnnouncesNoOtherGameAfterATournamentOrARelearningGame) {
    world.gameServer().setGameplay({.robot_count = 0});
    practice::ClientConnection& connection = world.xmppServer().waitForLogin();
    for (const char* gameType : {"tournament", "relearning"}) {
        SCOPED_TRACE(gameType);
        const auto describeTable = [&](const char* state) {
            connection.push(makeTableDescription(state, world.game().me().myBareJid(), gameType), assignedTable());
        };
        world.goToParty();
        describeTable("handle_answers");
        ASSERT_TRUE(world.runUntil([this] { return isInGameScene(); }, 5));
        // At a party, this state leads to the waiting room. After these two game types the player
        // stays in the play scene, even four seconds later.
        describeTable("results");
        world.run(4);
        EXPECT_TRUE(isInGameScene()) << "the result can still arrive";
        returnToLobby();

        world.goToParty();
        describeTable("destroy");
        world.run(1);
        // A timed message here would announce a next game, which these game types do not have.
        EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::TimedMessage));
        returnToLobby();
    }
}

TEST_F(Invitation, TournamentInvitationDoesNotReplaceTheCurrentGame) {
    goToAQuestion();
    world.gameServer().triggerEvent(practice::ServerEvent::TournamentInvitation);
    world.run(1);
    world.tap("acceptbtn.png");
    world.tap("OK");
    // The game began at a public table, so this type shows that accepting the tournament did not
    // replace it.
    EXPECT_EQ(world.game().table().getGameType(), "public");
}

TEST_F(DeepLink, ReturnsToTheLobbyWhenTheTournamentRejectsThePlayer) {
    for (const bool fromBidding : {true, false}) {
        fromBidding ? world.goToBidding() : world.goToParty();
        world.gameServer().refuseOnce("jointable", "This tournament is over.");
        followLink({{"tournament", "start:open"}});
        world.run(1);
        EXPECT_TRUE(world.shows("This tournament is over."));
        // Lets the message run its course first; the player must then be in the lobby, not back at
        // the table where the link was followed.
        world.run(3);
        expectIdleInLobby();
    }
}

TEST_F(DeepLink, PartyLinkLeadsToATableWhileAnAcceptedInvitationIsPending) {
    // The delay keeps the server's messages about the invitation on their way while the link is
    // followed, so the two table changes overlap.
    world.gameServer().setMessageDelays(1);
    acceptInvitation();
    followPartyLink();
    expectPlayerAtTable();
}

TEST_F(DeepLink, PartyLinkLeadsToATableAfterThePlayerCancelledAnInvitation) {
    world.gameServer().setMessageDelays(1);
    acceptInvitation();
    // Here the player cancels while the delayed messages are still on their way, so they arrive
    // for an invitation that is no longer wanted.
    world.pressBack();
    followPartyLink();
    expectPlayerAtTable();
}

TEST_F(DeepLink, ReturnsToThePartyWhenTheServerRejectedTheRequestToLeave) {
    world.goToParty("1111");
    // The link is passed as an action, which lets the helper decide at which point of the rejected
    // departure it is followed.
    quitWithRejectedLeave([this] { followPartyLink(); });
    expectPlayerAtTable();
}

TEST_F(DeepLink, ReturnsToThePartyThatThePlayerLeftOffline) {
    world.goToParty("1111");
    world.pressBack();
    world.run(0.5f);
    world.gameServer().disconnect();
    // "Yes" may be tapped only after the game has noticed the lost connection. Otherwise the
    // player would still be leaving online.
    ASSERT_TRUE(world.waitUntil([this] { return !world.game().me().isLoggedIn(); }));
    world.stage().tap(engine::TestStage::centerOf(*on_screen::find("Yes")));
    // Set before the login completes, so that the link is followed while messages about the old
    // seat can still be on their way.
    world.gameServer().setMessageDelays(2);
    ASSERT_TRUE(world.runUntil([this] { return world.game().me().isLoggedIn(); }, 20));
    followPartyLink();
    expectPlayerAtTable();
}

}  // namespace
