// Tests the change from a table, or from a pending seat request, to another table or back to the same one.

#include "controller/flow/navigation.h"
#include "controller/play/party.h"
#include "way_to_a_table.h"

using practice::Rudeness;

namespace {

// Fixture for tests in which one request for a seat overtakes another. The tests keep back a
// server reply with hold(), let the player choose a different table meanwhile, then release the
// reply or send table states by hand. They check which table the game then regards as current and
// which requests it has sent.
class ChangeOfTable : public WayToATable {
protected:
    // Restarts the game at a party. The player is then in the lobby, and the server has not answered the request to
    // rejoin the party yet.
    std::shared_ptr<HeldRequest> restartAtParty() {
        world.goToParty("1111");
        // The hold must be in place before the restart, because the request to rejoin is sent
        // while the game starts up again.
        auto comeback = hold("joinactivetable");
        world.restart();
        // EXPECT is used here because the ASSERT macros return without a value and so do not
        // compile in a function that returns one. A caller therefore goes on even when this wait
        // fails.
        EXPECT_TRUE(world.runUntil([&] { return comeback->line && world.shows(kPlayButton); }));
        return comeback;
    }
};

// Play is given up with the Back key, but its request is still open on the server. The party
// challenge needs a table too, and its request has to wait until the first one is answered.
TEST_F(ChangeOfTable, ATableGivenUpOnIsNotTakenForTheNextOne) {
    const auto first = hold("jointable");
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([&] { return first->line != nullptr; }, 5));
    world.pressBack();
    // The first hold has already caught the request of the Play button, so this one catches the
    // next request on the same topic.
    const auto second = hold("jointable");
    world.game().party().sendPartyChallenge({"anna@quiz.test"});
    world.run(1);
    EXPECT_EQ(second->line, nullptr) << "two answers could be taken for each other";
    // The abandoned table answers and describes itself as if the player had arrived. This only
    // clears the way for the second request. The game must neither open this table nor send Anna's
    // invitation for it.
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

// On a slow connection, the reply to the Play button arrives after the player has followed a link.
TEST_F(ChangeOfTable, TheAnswerToPlayTakesNobodyOutOfTheirParty) {
    // The reply to Play stays open while the link is followed and its party is reached. The table
    // that answers afterwards is one the player no longer wants.
    const auto play = hold("jointable");
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([&] { return play->line != nullptr; }, 5));
    follow({{"message", "1111"}});
    ASSERT_TRUE(world.runUntil([this] { return isIn("1111"); }));
    // The late table both confirms the seat and describes its waiting room, as a real one would.
    // Neither message may replace the party on the screen.
    play->line.load()->answer(play->request, "<query xmlns='yarvel:iq:jointable'/>", kLateTable);
    describeWaitingRoom(*play->line, kLateTable);
    EXPECT_TRUE(isIn("1111"));
    EXPECT_TRUE(world.shows("FINDING FRIENDS"));
}

// Here the change is complete before the old table speaks, in contrast to the next test, where it
// speaks while the reply to the invitation is still open.
TEST_F(ChangeOfTable, TheTableBeforeDoesNotTakeThePlayerBackFromAnInvitation) {
    world.goToMatchMaking();
    // The id is read before the invitation is accepted, because the house records the new seat
    // afterwards.
    const std::string before = world.house().person().table;
    acceptInvitation();
    ASSERT_TRUE(world.runUntil([this] { return isIn("1111"); }));
    describeWaitingRoom(world.server().player(), before);
    EXPECT_TRUE(isIn("1111"));
    EXPECT_TRUE(world.shows("FINDING FRIENDS"));
}

// Between the acceptance and its reply, the old table may still send its state and even report its
// end. Neither may stop the player from arriving at the new table.
TEST_F(ChangeOfTable, TheTableThatAnInvitationCallsAwayFromMaySpeakOnceMore) {
    world.goToMatchMaking();
    const auto reply = hold("invitereply");
    acceptInvitation();
    ASSERT_TRUE(reply->line);
    // The practice house has not processed the held acceptance, so its record still names the old
    // table here.
    describeWaitingRoom(*reply->line, world.house().person().table);
    world.say("tableupdate", tag("kill", ""));
    // The acceptance is addressed to the new table, so its "to" attribute is where the test learns
    // the id.
    const std::string next = reply->request.attribute("to");
    reply->answer("<query xmlns='yarvel:iq:invitereply'><accept>yes</accept></query>");
    describeWaitingRoom(*reply->line, next);
    EXPECT_TRUE(world.game().table().isCurrentTable(next));
}

// After a restart, the player has not seen the current table yet. So a request for another table must not cancel the
// return to the current table.
TEST_F(ChangeOfTable, TheTableOnTheWayBackGoesBeforeAWishForAnother) {
    const auto comeback = restartAtParty();
    const std::string before = world.house().person().table;
    world.game().joining().joinPublicTable("public", "");
    // The wish gets two seconds to do harm before the old table describes itself. Without this
    // pause, a join that wrongly overtakes the way back could go unnoticed.
    world.run(2);
    describeWaitingRoom(*comeback->line, before);
    EXPECT_TRUE(world.game().table().isCurrentTable(before));
    // The game and the house are checked separately, because a game that shows the old table could
    // still have changed the seat on the server.
    EXPECT_EQ(world.house().person().table, before);
}

// The game has stopped waiting for its old seat, but the server still keeps it. When that table
// speaks up during the next join, the join must go on.
TEST_F(ChangeOfTable, TheTableThatWasAwaitedInVainDoesNotEndTheWayToAnother) {
    const auto comeback = restartAtParty();
    // The error marks the moment at which the game gives up the way back. Only after that may a
    // request for another table go out at once.
    ASSERT_TRUE(world.waitFor("Error Joining Active Game", 15));
    const auto join = hold("jointable");
    world.game().joining().joinPublicTable("public", "");
    ASSERT_TRUE(world.runUntil([&] { return join->line != nullptr; }, 5));
    // This is the old table, since the held join has not changed the seat in the house. The new
    // table answers after it and has to win.
    describeWaitingRoom(*join->line, world.house().person().table);
    join->line.load()->answer(join->request, "<query xmlns='yarvel:iq:jointable'/>", kLateTable);
    describeWaitingRoom(*join->line, kLateTable);
    EXPECT_TRUE(world.game().table().isCurrentTable(kLateTable));
    EXPECT_EQ(world.asked("leavetable"), 0);
}

// The link and the invitation lead to the same party. Once the link has asked for the seat,
// accepting the invitation must add nothing: no second request, and no leave that would give up
// the seat just gained.
TEST_F(ChangeOfTable, ALinkAndAnInvitationToOnePartyDoNotCostItsSeat) {
    world.house().send(practice::Surprise::Invitation);
    world.run(1);
    const auto join = hold("jointable");
    world.game().joining().joinPublicTable("party", "1111");
    ASSERT_TRUE(world.runUntil([&] { return join->line != nullptr; }, 5));
    // The invitation is accepted while the link's request is still unanswered, which is when the
    // two could get in each other's way.
    world.tap("acceptbtn.png");
    join->line.load()->answer(join->request, "<query xmlns='yarvel:iq:jointable'/>", kPartyTable);
    describeWaitingRoom(*join->line, kPartyTable);
    EXPECT_TRUE(world.game().table().isCurrentTable(kPartyTable));
    // Counts cannot be negative, so a sum of 0 proves that neither request was sent.
    EXPECT_EQ(world.asked("invitereply") + world.asked("leavetable"), 0);
}

// Both tables are waiting rooms, so a page that is merely kept could look right at first sight.
// The test checks the texts that differ: the party's must appear and the public room's must be
// gone.
TEST_F(ChangeOfTable, ThePartyOfAnInvitationTakesThePlaceOfAPublicWaitingRoom) {
    world.goToMatchMaking();
    const auto reply = hold("invitereply");
    acceptInvitation();
    ASSERT_TRUE(reply->line);
    reply->answer("<query xmlns='yarvel:iq:invitereply'><accept>yes</accept></query>");
    // The new table's state is pushed by hand because the held acceptance never reaches the
    // practice house, which would otherwise describe the table.
    reply->line.load()->push(
        "<query xmlns='yarvel:iq:tableinfo'><type>party</type><tablestate>wait_for_players</tablestate>"
        "<table_invite_password>1111</table_invite_password></query>",
        reply->request.attribute("to"));
    world.run(3);
    EXPECT_TRUE(world.shows("FINDING FRIENDS"));
    EXPECT_TRUE(world.shows("PARTY CODE"));
    EXPECT_FALSE(world.shows("FINDING PLAYERS"));
}

TEST_F(ChangeOfTable, ALinkFromAGameJoinsOnceHoweverLateTheAnswer) {
    goToAQuestion();
    // Reaching the question can itself have taken a join, so the test compares with this count
    // instead of a fixed number.
    const int joins = world.asked("jointable");
    expectRudeness(Rudeness::AnswerLate);
    follow({{"message", "1111"}});
    EXPECT_TRUE(world.runUntil([this] { return isIn("1111"); }));
    world.run(3);
    EXPECT_TRUE(isIn("1111"));
    // Exactly one more join is allowed. A second would mean that the game asked again while the
    // late answer was still on its way.
    EXPECT_EQ(world.asked("jointable"), joins + 1);
    EXPECT_TRUE(world.shows("FINDING FRIENDS"));
}

// The link arrives when the player comes back to the program, which still shows a table. The link
// has to win over both kinds of page, a running game and a waiting room.
TEST_F(ChangeOfTable, ALinkTappedOutsideLeadsFromAGameOrAWaitingRoomToItsParty) {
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

// The reply to the rejoin request is never released. As long as the old seat is undecided, the
// link has to wait and must not ask for a seat of its own.
TEST_F(ChangeOfTable, ALinkTappedOutsideWaitsForTheTableOnTheWayBack) {
    world.goToParty("1111");
    const auto comeback = hold("joinactivetable");
    world.restart();
    follow({{"message", "1234"}});
    ASSERT_TRUE(world.runUntil([&] { return comeback->line && world.shows(kPlayButton); }));
    world.run(1);
    EXPECT_EQ(world.asked("jointable"), 1);  // the request before the restart
}

// The connection ends before the reply arrives. The server may or may not have processed the request.
TEST_F(ChangeOfTable, ALinkWhoseAnswerIsLostPaysForOneSeat) {
    // The same scenario runs with several seeds, so that the outcome does not depend on one course
    // of the random choices.
    for (const int seed : {1, 2, 3, 4}) {
        SCOPED_TRACE(seed);
        // The count of seatings below is compared with 1 in each pass, so the records of the pass
        // before must be gone.
        world.house().forget();
        world.house().setMood({.rudeness = 1, .kinds = {Rudeness::EndStream}, .seed = static_cast<unsigned>(seed)});
        follow({{"message", "1111"}});
        EXPECT_TRUE(world.runUntil([this] { return isIn("1111"); }));
        world.run(2);
        EXPECT_TRUE(isIn("1111"));
        // If the server processed the request before the connection ended, asking again must not
        // lead to a second paid seat. If it did not, the game still has to get there, which the
        // check of the party covers.
        EXPECT_EQ(world.house().seatings().size(), 1u);
        // The player leaves the party, so that the next pass has to join it anew instead of
        // finding the seat already taken.
        world.tap(kBackButton);
        world.tap("Yes");
        world.run(2);
    }
}

TEST_F(ChangeOfTable, ARefusedInvitationLeavesThePlayerInTheirGame) {
    goToAQuestion();
    const std::string table = world.house().person().table;
    world.house().refuseOnce("invitereply", "Full");
    acceptInvitation();
    // The refusal is looked for after half a second, while it is still on the screen. Whether the
    // game goes on is checked two seconds later, when a wrong change of page would have happened.
    world.run(0.5f);
    world.savePicture("error-over-question");
    EXPECT_THAT(world.texts(), testing::Contains(testing::HasSubstr("Full")));
    world.run(2);
    EXPECT_TRUE(inPlay());
    EXPECT_TRUE(world.game().table().isCurrentTable(table));
}

// The acceptance has already given the player a seat when the invitation is withdrawn. The seat
// must not be kept, and the player ends up at rest outside any table.
TEST_F(ChangeOfTable, AWithdrawnInvitationGivesBackTheSeatToWhichItHasLed) {
    acceptInvitation();
    ASSERT_TRUE(isIn("1111"));
    world.house().send(practice::Surprise::InvitationWithdrawn);
    expectAtRest();
}

// The wait for the tournament needs its own page. "BID NOW" belongs to the table before, and
// seeing it would mean that the old page was reused.
TEST_F(ChangeOfTable, ATournamentIsNotWaitedForAtTheEmptyPageOfTheBiddingBefore) {
    world.goToBidding();
    follow({{"tournament", "start:open"}});
    world.run(1);
    EXPECT_TRUE(world.shows("STARTING TOURNAMENT"));
    EXPECT_FALSE(world.shows("BID NOW"));
}

TEST_F(ChangeOfTable, ALinkWaitsForALateCheckForTheActiveTable) {
    const auto check = hold("activetable");
    // Cutting the line makes the game connect again and then ask for its active table. This can
    // take a while, hence the limit of 20 seconds.
    world.house().cutLine();
    ASSERT_TRUE(world.runUntil([&] { return check->line != nullptr; }, 20));
    follow({{"message", "1111"}});
    world.run(4);
    EXPECT_EQ(world.asked("jointable"), 0);
    // A reply without a table element says that there is no seat to return to, which releases the
    // waiting link.
    check->answer("<query xmlns='game:iq:activetable'/>");
    EXPECT_TRUE(world.runUntil([this] { return isIn("1111"); }, 2));
}

TEST_F(ChangeOfTable, TheCheckForTheActiveTableIsMadeAfterAWayThatLedNowhere) {
    goToAQuestion();
    const std::string table = world.house().person().table;
    // The game is cut off below, so the test needs this count to tell a later rejoin from those
    // made before.
    const auto rejoins = world.asked("joinactivetable");
    const auto check = hold("activetable");
    world.house().cutLine();
    ASSERT_TRUE(world.runUntil([&] { return check->line != nullptr; }, 20));
    const auto reply = hold("invitereply");
    acceptInvitation();
    // While the check is open, the acceptance has to wait just as a link does. It goes out once
    // the check is answered.
    EXPECT_FALSE(reply->line);
    check->answer("<query xmlns='game:iq:activetable'/>");
    ASSERT_TRUE(world.runUntil([&] { return reply->line != nullptr; }, 5));
    // The way to the new table ends here. The reply to the check named no table, but the game may
    // not rely on it and has to ask for its old seat again.
    reply->line.load()->refuse(reply->request, "<query xmlns='yarvel:iq:invitereply'><error>Full</error></query>");
    EXPECT_TRUE(world.runUntil([&] { return world.asked("joinactivetable") > rejoins; }, 5));
    EXPECT_TRUE(world.game().table().isCurrentTable(table));
}

// A state in which the player may find the new table, with the text that proves that its page is
// really shown.
struct NewTable {
    const char* state;
    const char* sight;  // a text that is shown at this table
};
constexpr NewTable kNewTables[] = {{"wait_for_players", "FINDING FRIENDS"}, {"handle_answers", "Who won?"}};

// Builds a complete table state. The question is included whatever the state is, so the passes
// differ only in "tablestate". The player is "not-playing" and Zoe is "playing", so in a running
// game the player can only watch.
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

// The old table reports its end during the change, or not at all.
TEST_F(ChangeOfTable, AnInvitationInAGameLeadsToTheNewTableAsAWhole) {
    // Answers these requests here, because the practice server does not know the new seat.
    world.server().on("yarvel:iq:nextround", "");
    // Two choices for the goodbye and two states make four passes, each starting from a fresh
    // game.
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
            // The offer to watch must appear exactly when the new table is in play: with
            // "handle_answers", but not in the waiting room of "wait_for_players".
            EXPECT_EQ(world.waitFor("Watch till next round", 1), inPlay());
            world.savePicture(std::string("taken-up-") + state);

            if (inPlay()) world.tap("Watch till next round");
            world.pressBack();
            world.tap("Yes");
            // The last leave has to name the new table. If it named the old one, the game would
            // have taken over only part of the change.
            EXPECT_EQ(world.house().heard("leavetable").back().attribute("to"), table);
            world.game().navigation().goBackToGameSelection();
            ASSERT_TRUE(world.waitFor(kPlayButton, 5));
            world.run(3);
        }
    }
}

// Accepting a tournament's invitation must not turn the current game into a tournament, so the
// type of the table is checked after the dialog is confirmed.
TEST_F(ChangeOfTable, ATournamentsInvitationChangesNothingAtAPublicTable) {
    goToAQuestion();
    world.house().send(practice::Surprise::TournamentInvitation);
    world.run(1);
    world.tap("acceptbtn.png");
    world.tap("OK");
    EXPECT_EQ(world.game().table().getGameType(), "public");
}

TEST_F(ChangeOfTable, ToATournamentThatRefusesThePlayerEndsAtHomeNotInTheRoomLeftForIt) {
    for (const bool fromBidding : {true, false}) {
        fromBidding ? world.goToBidding() : world.goToParty();
        // Set only after the first table is reached, since going there can need a join that would
        // use up the refusal.
        world.house().refuseOnce("jointable", "This tournament is over.");
        follow({{"tournament", "start:open"}});
        world.run(1);
        EXPECT_TRUE(world.shows("This tournament is over."));
        world.run(3);
        // By the time of the refusal, the earlier table is given up already. The player must land
        // at home and not at an abandoned bidding or party page.
        expectAtRest();
    }
}

// The player has left a table, and returns to it while other players are still there.
class WayBackToATable : public ChangeOfTable {
protected:
    void quit() {
        world.pressBack();
        // Not each page asks for confirmation, so "Yes" is tapped only if it is there.
        if (world.shows("Yes")) world.tap("Yes");
    }
    void followPartyLink() { follow({{"message", "1111"}}); }
    // The server rejects the request to leave the table, so the game asks for the current seat. The server's reply
    // names the old seat, but the player has already requested a new one by then.
    void quitInVainAnd(const std::function<void()>& comeBack) {
        // Read before leaving, because the late reply below has to name the old seat.
        const std::string table = world.house().person().table;
        world.house().refuseOnce("leavetable", "Busy");
        const auto check = hold("activetable");
        quit();
        ASSERT_TRUE(world.runUntil([&] { return check->line != nullptr; }, 5));
        const int joins = world.asked("jointable");
        // Set after the check has arrived, so that the new join is still unanswered when the reply
        // about the old seat comes in.
        world.house().setDelays(2);
        comeBack();
        (void)world.runUntil([&] { return world.asked("jointable") > joins; }, 2);
        check->answer("<query xmlns='game:iq:activetable'>" + tag("table", table) + "</query>");
    }
    void expectSeat() {
        // The seat may be reached by more than one route, so the test lets everything settle and
        // then requires only that the game and the house agree on the table.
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

// The Back key gives up the invitation while its reply is delayed, and the link then asks for the
// same party again.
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
    // The line is cut while the question about leaving is open. "Yes" is then tapped without a
    // login, so the leave cannot be sent at that moment.
    world.house().cutLine();
    ASSERT_TRUE(world.until([this] { return !world.game().me().isLoggedIn(); }));
    world.stage().tap(engine::Stage::middleOf(*sight::find("Yes")));
    world.house().setDelays(2);
    // The link is followed only after the new login, when the delayed leave and the new wish for a
    // seat can meet.
    ASSERT_TRUE(world.runUntil([this] { return world.game().me().isLoggedIn(); }, 20));
    followPartyLink();
    expectSeat();
}

}  // namespace
