// Tests the pushes of tables and friends, also at unexpected times.

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/economy/wallet.h"
#include "controller/entry/config_loader.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/invitations.h"
#include "controller/play/party.h"
#include "controller/play/profiles.h"
#include "controller/play/questions.h"
#include "controller/play/seat_manager.h"
#include "controller/play/tournaments.h"
#include "engine/device/device_clock.h"
#include "protocol/game/tables.h"
#include "protocol/store/rewards.h"
#include "scripted_table_test.h"
#include "session/main_app.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The test itself plays the table here. pushFromTable() sends a stanza over the connection, as a
// server would, while simulatePush() hands a finished structure straight to the game and so allows
// several events without any processing between them.
class TableEvents : public ScriptedTableTest {
protected:
    // Pushes all events that the game accepts only from the current table.
    void pushAllTableEvents(const std::string& from) {
        // The values are chosen to be recognisable, such as the party name "Theirs", a maximum of
        // 7 questions and 1 coin. An event that is wrongly accepted therefore shows in the state
        // even if it triggers nothing on the screen.
        const std::string player = tag("playerid", "anna@quiz.test");
        pushFromTable("yarvel:iq:playeradd", player, from);
        pushFromTable("yarvel:iq:updateseat", tag("leave", "ben@quiz.test") + tag("table_owner", "anna@quiz.test"),
                      from);
        pushFromTable("yarvel:iq:broadcast:setpartyconfig", tag("party_name", "Theirs"), from);
        pushFromTable("yarvel:iq:broadcast:extendautogamestart", tag("timetostart", "5000"), from);
        pushFromTable("yarvel:iq:broadcast:activatepartyjoin",
                      tag("player", "anna@quiz.test") + tag("activate", "true"), from);
        pushFromTable("yarvel:iq:broadcast:gameinfo", tag("maxnumofquestions", "7"), from);
        pushFromTable("yarvel:iq:broadcast:bidcategory", "", from);
        pushFromTable("yarvel:iq:broadcast:received", tag("bid", tag("player", player)), from);
        pushFromTable("yarvel:iq:broadcast:finalcategory", tag("money", "1"), from);
        pushFromTable("yarvel:iq:question", "", from);
        pushFromTable("yarvel:iq:questionlist", tag("fresh_list", "true") + tag("question_list", ""), from);
        pushFromTable("yarvel:iq:processanswer", tag("answer", tag("player", player)), from);
        pushFromTable("yarvel:iq:broadcast:roundresult", tag("claim", tag("player", player)), from);
        pushFromTable("yarvel:iq:broadcast:results", "", from);
    }
    // The reply to the request carries no table. The table's data arrives as a separate push, so
    // the loading notice must still be open between the two. The state decides which scene the
    // player gets.
    void rejoinTable(const std::string& state, const std::string& more = {}) {
        acceptRequests("game:iq:joinactivetable");
        game().seatManager().joinActiveTable(kTable);
        world.processUntilIdle();
        EXPECT_EQ(messageText(), "Fetching game information.");
        pushTableInfo("public", state, more);
    }
    // Simulates the push, so that the game handles it at once.
    void simulateTableInfo(const char* table) {
        simulatePush(YarvelTableInfoStruct{.tableJid = table, .tableState = "handle_answers"});
    }
};

// The join is accepted, but the table's data has not come, so there is no current game. The table
// being joined must count as the right sender already, or the deducted coins would be missing from
// the wallet.
TEST_F(TableEvents, CollectedCoinsAreDeductedEvenBeforeTheGameHasReturnedToTheTable) {
    acceptRequests("game:iq:joinactivetable");
    game().seatManager().joinActiveTable(kTable);
    world.processUntilIdle();
    ASSERT_EQ(game().table().currentGame(), nullptr);
    pushFromTable("yarvel:iq:broadcast:finalcategory", tag("money", "321"));
    EXPECT_EQ(game().wallet().getMoney(), "321");
}

TEST_F(TableEvents, AreIgnoredWhenTheyComeFromAnotherTable) {
    // Without a table no event is shown, but the maximum number of questions is taken over even
    // so.
    pushAllTableEvents(kTable);
    EXPECT_THAT(shownEvents(), IsEmpty());
    EXPECT_EQ(game().table().getMaxNumberOfQuestionsInRound(), 7);

    pushTableInfo("party");
    screens().clearRecords();
    // Now there is a table, and the events come from a different one. Neither the screen nor the
    // wallet may change: 700 stays and does not become 1.
    pushAllTableEvents(kOtherTable);
    pushFromTable("yarvel:iq:tableupdate", tag("kill", "Over"), kOtherTable);
    EXPECT_THAT(shownEvents(), IsEmpty());
    EXPECT_THAT(screens().calls, IsEmpty());
    EXPECT_EQ(game().wallet().getMoney(), "700");

    // A resource after the table's address does not make it another table, so these events count.
    pushAllTableEvents(std::string(kTable) + "/dealer");
    // The result of a tournament round is accepted although it comes from another table.
    pushFromTable("yarvel:iq:broadcast:tourroundresult", "", kOtherTable);
    using enum UiEvent;
    // The order is that of the pushes. Question appears twice, once for the single question and
    // once for the question list. The changes to the party, the start time and late joining add no
    // event here.
    EXPECT_THAT(shownEvents(),
                ElementsAre(PlayerJoined, PlayerLeft, GameInfo, BiddingCategories, BidReceived, FinalCategories,
                            Question, Question, Answer, RoundResult, GameResult, TournamentRoundResult));
    EXPECT_EQ(model().getPartyName(), "Theirs");
}

TEST_F(TableEvents, AreIgnoredAfterThePlayerHasLeftTheTable) {
    pushTableInfo("party");
    game().navigation().showGamePlayScene();
    world.processUntilIdle();
    // Two questions are sent so that one still waits in the queue when the player leaves.
    pushFromTable("yarvel:iq:questionlist",
                  tag("fresh_list", "true") + tag("question_list", "") + tag("question_list", ""));
    // This dialog is still open when the player goes back, so its answer arrives without a table.
    game().party().showLateJoinDialog("Y");
    game().navigation().goBackToGameSelection();
    screens().clearRecords();

    // Everything that could still reach the old table is tried: the dialog's answer, the next
    // question, an answer and a bid. The 30 seconds then give any remaining timer the chance to
    // fire. No event may appear and no request may go out for the dialog.
    screens().answerQuestion(true);
    game().questions().feedNextQuestionInQueue();
    game().questions().selectAnswer("Paris", "q1");
    game().questions().sendBid({}, false);
    pushAllTableEvents(kTable);
    world.run(30);
    EXPECT_THAT(shownEvents(), IsEmpty());
    EXPECT_THAT(connection->receivedStanzas("yarvel:iq:activatepartyjoin"), IsEmpty());
    EXPECT_NE(game().screen().runningLobby(), nullptr);
}

TEST_F(TableEvents, RejoiningATableOpensThePlaySceneOnlyDuringTheQuestions) {
    // In this state no question is open, so the table appears in the lobby.
    rejoinTable("show_info");
    EXPECT_NE(game().screen().runningLobby(), nullptr);
    EXPECT_THAT(shownEvents(), ElementsAre(UiEvent::TableShown));
    EXPECT_EQ(messageText(), "");

    screens().clearRecords();
    // While answers are accepted, the player needs the questions, so the game opens the play
    // scene.
    rejoinTable("handle_answers");
    EXPECT_NE(game().screen().runningPlay(), nullptr);
    EXPECT_THAT(shownEvents(), ElementsAre(UiEvent::TableShown));
    EXPECT_EQ(screens().callCount("play.createElementsIfMissing()"), 1);
}

TEST_F(TableEvents, NewSceneShowsOnlyTheTableThatWasReceivedLast) {
    rejoinTable("show_info");
    screens().clearRecords();
    // The three pushes follow each other without a frame between them. The scene change is not
    // complete yet, so nothing may be shown. Once it is, the scene must show the second table
    // alone; the first table's question is dropped, and the scene is entered once.
    simulateTableInfo(kTable);
    simulateTableInfo(kOtherTable);
    simulatePush(YarvelQuestion{.sender = kTable});
    EXPECT_THAT(shownEvents(), IsEmpty());
    world.processUntilIdle();
    EXPECT_EQ(model().getTableId(), kOtherTable);
    EXPECT_EQ(screens().callCount("play.enter()"), 1);
    EXPECT_THAT(shownEvents(), ElementsAre(UiEvent::TableShown));
}

TEST_F(TableEvents, PushesReceivedAfterALogoutDoNotOpenATable) {
    pushTableInfo("party");
    // The reply names no table, so the game finds no seat to return to after the next login.
    acceptRequests("game:iq:activetable");
    // Refusing connections as well keeps the game logged out until the test allows it to return.
    world.xmppServer().refuseConnections();
    world.setNetwork(false);
    ASSERT_TRUE(world.waitUntil([this] { return !game().me().isLoggedIn(); }));
    world.processUntilIdle();

    // These events name a table other than the one the player had. None of them may open it, and
    // after the login there must be no current game.
    simulatePush(YarvelTableInfoStruct{.tableJid = kOtherTable, .players = {{.playerId = "anna@quiz.test"}}});
    simulatePush(YarvelPlayerStruct{.sender = kOtherTable, .playerId = "ben@quiz.test"});
    simulatePush(SeatUpdate{"anna@quiz.test", kOtherTable, "ben@quiz.test"});
    game().questions().selectAnswer("Paris", "q1");

    world.xmppServer().acceptConnections();
    world.setNetwork(true);
    ASSERT_TRUE(world.runUntil([this] { return game().me().isLoggedIn() && !game().table().currentGame(); }));
    EXPECT_EQ(requestCount("yarvel:iq:answer"), 1u)
        << "the answer is sent after the login, since the question may still be open";
}

TEST_F(TableEvents, LoadingNoticeClosesEvenIfTheTableArrivesBeforeTheJoinReply) {
    // The empty handler holds the reply back. The table's data is pushed first and the reply is
    // sent afterwards, which reverses the usual order.
    world.xmppServer().on("game:iq:joinactivetable", [](practice::ClientConnection&, const practice::Element&) {});
    game().seatManager().joinActiveTable(kTable);
    const practice::Element request = connection->expectStanza("game:iq:joinactivetable");
    pushTableInfo("public");
    connection->answer(request);
    world.processUntilIdle();
    EXPECT_EQ(messageText(), "");
}

TEST_F(TableEvents, ClosedTableReturnsThePlayerToTheLobbyWithAReason) {
    // There is no table to leave here, so the reason appears as a plain timed message.
    pushFromTable("yarvel:iq:tableupdate", tag("kill", "No seat"));
    EXPECT_EQ(timedMessageText(), "No seat");

    pushTableInfo("party");
    screens().clearRecords();
    // In the lobby the selection is reset at once and the reason appears on a banner.
    pushFromTable("yarvel:iq:tableupdate", tag("kill", "The party is over"));
    EXPECT_TRUE(screens().wasCalled("lobby.resetBackToGameSelection()"));
    EXPECT_THAT(bannerTexts(), ElementsAre("The party is over"));

    pushTableInfo("public");
    game().navigation().showGamePlayScene();
    world.processUntilIdle();
    // In the play scene the table is gone immediately, but the change of scene takes time. The
    // lobby therefore gets up to two seconds to appear.
    pushFromTable("yarvel:iq:tableupdate", tag("kill", ""));
    EXPECT_EQ(game().table().currentGame(), nullptr);
    EXPECT_TRUE(world.runUntil([this] { return game().screen().runningLobby() != nullptr; }, 2));
}

TEST_F(TableEvents, JoiningIsCancelledOnlyIfTheRequestedTableCloses) {
    acceptRequests("game:iq:joinactivetable");
    game().seatManager().joinActiveTable(kTable);
    world.processUntilIdle();
    // This table is not the one requested, so the loading notice has to stay. The same push from
    // the requested table replaces the notice with the reason.
    pushFromTable("yarvel:iq:tableupdate", tag("kill", "The old one"), kOtherTable);
    EXPECT_EQ(messageText() + timedMessageText(), "Fetching game information.");
    pushFromTable("yarvel:iq:tableupdate", tag("kill", "The new one"));
    EXPECT_EQ(messageText() + timedMessageText(), "The new one");
}

TEST_F(TableEvents, ClosingOfATableIsNotReportedToAPlayerWhoHasLeftIt) {
    // Without a reply, the game does not know yet whether the server has processed its departure
    // when the table closes.
    gameServer().interceptOnce("leavetable",
                               [](practice::ClientConnection&, const practice::Element&) {});  // The reply is delayed.
    pushTableInfo("party");
    game().seatManager().leaveShownTableIfAny();
    game().navigation().goBackToGameSelection();
    // Counted after the return to the lobby, so that a difference can come only from the closing
    // of the table.
    const std::size_t checks = requestCount("activetable");
    pushFromTable("yarvel:iq:tableupdate", tag("kill", "The party is over"));
    EXPECT_EQ(timedMessageText(), "");
    EXPECT_EQ(requestCount("activetable"), checks);
}

// The table sends these events before it receives the request to leave.
TEST_F(TableEvents, PlayerWhoQuitsSeesTheResultDespiteLateEventsOfTheGame) {
    acceptRequests("yarvel:iq:leavetable");
    // Each event is handed over right after leaveTable() and before the world runs again, that is,
    // before the departure has been processed. None of them may prevent the result from being
    // shown.
    const std::function<void()> lateEvents[] = {
        [] { simulatePush(YarvelQuestion{.sender = kTable}); },
        [] { simulatePush(YarvelRoundResultStruct{.players = {{.sender = kTable}}}); },
        [] { simulatePush(YarvelTournamentRoundResult{}); },
    };
    for (const auto& receiveLateEvent : lateEvents) {
        pushTableInfo("public", "handle_answers");
        acceptRequests("game:iq:activetable");
        game().seatManager().leaveTable(kTable);
        receiveLateEvent();
        world.processUntilIdle();
        pushFromTable("yarvel:iq:broadcast:results", "");
        EXPECT_EQ(shownEvents().back(), UiEvent::GameResult);
        // Back to the lobby, with time to finish the change, so that the next late event meets a
        // fresh table.
        game().navigation().goBackToGameSelection();
        world.run(2);
    }
}

// Only the server knows whether the player has given up the previous seat for the new one.
TEST_F(TableEvents, ClosedPartyReturnsThePlayerToTheTableThatTheServerReports) {
    acceptRequests("yarvel:iq:invitereply", tag("accept", "yes"));
    acceptRequests("yarvel:iq:leavetable");
    const std::string party = tag("table_id", kOtherTable) + tag("sender", "anna@quiz.test") + tag("msg", "Come");
    // The server reports either the previous table or none, and the player must end up exactly
    // there. Both ways of losing the new party are tried for each: its invitation is withdrawn, or
    // its table closes.
    for (const std::string seat : {kTable, ""}) {
        for (const bool isWithdrawn : {false, true}) {
            SCOPED_TRACE(seat + (isWithdrawn ? " after a withdrawal" : ""));
            pushTableInfo("public");
            acceptRequests("game:iq:activetable", tag("table", seat));
            pushFromTable("yarvel:iq:invitation", party);
            // A copy keeps the callback valid even if the list of banners changes while the answer
            // is handled.
            const Banner banner = screens().banners.back();
            banner.onAnswered(true);
            world.processUntilIdle();
            // Accepting puts the game in the state of joining. Without this check, the later one
            // could pass although no joining had begun.
            ASSERT_TRUE(game().table().seatState().isJoiningOrReturningToTable());
            isWithdrawn ? pushFromTable("yarvel:iq:invitation", party + tag("destroy", ""))
                        : pushFromTable("yarvel:iq:tableupdate", tag("kill", "The party is over"), kOtherTable);
            EXPECT_FALSE(game().table().seatState().isJoiningOrReturningToTable());
            EXPECT_EQ(game().table().currentTableId(), seat);
            // Only a closed table brings a reason; a withdrawal stays silent.
            EXPECT_EQ(timedMessageText(), isWithdrawn ? "" : "The party is over");
            // The withdrawal that follows expects no message, so the reason shown here needs time
            // to disappear.
            world.run(3);
        }
    }
}

TEST_F(TableEvents, BannerAnnouncesTheNewAdminOfAParty) {
    // Anna owns the party at first. Her departure names the own player as the next owner in the
    // same push, which leads to two banners.
    pushTableInfo("party", "wait_for_players",
                  playerElement("anna@quiz.test", "Anna") + tag("table_owner", "anna@quiz.test"));
    pushFromTable("yarvel:iq:playeradd", tag("playerid", game().me().myBareJid()) + tag("playername", "Me"));
    pushFromTable("yarvel:iq:updateseat", tag("leave", "anna@quiz.test") + tag("table_owner", game().me().myBareJid()));
    EXPECT_TRUE(model().isPartyAdmin());
    EXPECT_THAT(bannerTexts(), ElementsAre("Anna has left the party", "You are the new Admin"));
    // When the party closes, the banner about the new role disappears, while the news that Anna
    // has left remains.
    pushFromTable("yarvel:iq:tableupdate", tag("kill", ""));
    EXPECT_THAT(bannerTexts(), ElementsAre("Anna has left the party"));
}

TEST_F(TableEvents, PartyIsRenamedEvenIfTheReplyDoesNotRepeatTheName) {
    pushTableInfo("party", "wait_for_players", tag("party_name", "Team Pixel"));
    // The accepted reply is empty, so the new name has to come from the request itself.
    acceptRequests("yarvel:iq:setpartyconfig");
    game().party().setPartyName(kTable, "Night Owls");
    world.processUntilIdle();
    EXPECT_EQ(model().getPartyName(), "Night Owls");
}

TEST_F(TableEvents, SavedPartyLinkMovesThePlayerAwayFromARejoinedTable) {
    acceptRequests("yarvel:iq:leavetable");
    // The code is saved before the table arrives. The player must leave the rejoined table for
    // that party, and the code is cleared so that the link is not followed a second time.
    settings().setText(keys::kPendingPartyCode, "1111");
    rejoinTable("wait_for_players");
    EXPECT_EQ(model().getPartyCode(), "1111");
    EXPECT_EQ(settings().getText(keys::kPendingPartyCode), "");
}

// Tests the order and timing of questions. Lists arrive as pushes, time passes through
// world.run(), and the ids in the recorded events tell what the player has seen.
class QuestionQueue : public TableEvents {
protected:
    // In Unix seconds and far in the future, so that no question counts as over unless a test sets
    // a nearer deadline.
    std::int64_t deadline = 2'000'000'000;

    // A question's id is its number, or "ad" for an advertisement.
    void sendList(bool fresh, const std::vector<std::string>& ids, const std::string& more = {}) {
        // Each id also serves as question number and extra type, so "3" is an ordinary question,
        // while "ad" or "survey" has no usable number. All questions of one list share the same
        // deadline and have 8000 milliseconds to be answered.
        std::string fields = tag("fresh_list", fresh ? "true" : "false") + more;
        for (const std::string& id : ids) {
            fields += tag("question_list", tag("id", id) + tag("questionNumber", id) + tag("extraques_type", id) +
                                               tag("utc_timeout", std::to_string(deadline)) + tag("timeout", "8000") +
                                               tag("option", tag("text", "Paris")));
        }
        pushFromTable("yarvel:iq:questionlist", fields);
    }
    // The player in the claim is empty; the additional fields are what the tests are about.
    void endRound(const std::string& fields) {
        pushFromTable("yarvel:iq:broadcast:roundresult", tag("claim", tag("player", "")) + fields);
    }
    // Picks the events by their payload, so a table event that carries no question is skipped.
    // Repeated questions stay in the list, which lets tests notice them.
    std::vector<std::string> shownQuestionIds() {
        std::vector<std::string> ids;
        for (const YarvelAnimations& event : screens().events) {
            if (const auto question = event.payload.as<YarvelQuestion>()) ids.push_back(question->id);
        }
        return ids;
    }
    void showNextQuestions(int times) {
        while (times-- > 0) game().questions().feedNextQuestionInQueue();
    }
};

TEST_F(QuestionQueue, ShowsQuestionsOnScheduleAndSkipsTheAdvertisement) {
    pushTableInfo("public");
    // The first question appears at once, and the interval is 10000 milliseconds. After 9.5
    // seconds the second is still waiting; after 10.5 seconds it is there.
    sendList(true, {"1", "2", "3", "ad"}, tag("scheduled_question_time", "10000"));
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1"));
    world.run(9.5);
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1"));
    world.run(1);
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "2"));
    EXPECT_EQ(model().question().options.at(0).text, "Paris");
    // This leaves enough time for the whole list. Even an explicit request for the next question
    // afterwards must not show the advertisement.
    world.run(40);
    showNextQuestions(1);
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "2", "3"));
}

TEST_F(QuestionQueue, FollowsTheServersScheduleAfterLongFrames) {
    pushTableInfo("tournament");
    sendList(true, {"1", "2", "3", "4", "5", "6"}, tag("scheduled_question_time", "10000"));
    // One long frame of 9 seconds and 1.2 more make 10.2, just past the second question's time at
    // 10. At 19.2 the third is still waiting, and at 20.2 it is shown. If the timer started anew
    // after a long frame, these times would drift.
    world.step(9);
    world.run(1.2f);
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "2"));
    world.run(9);
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "2"));
    world.run(1);
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "2", "3"));

    world.step(25);  // The fourth question is over by then.
    // The clock is at 46.2 now. Question 4 was due at 30 and question 5 at 40, so the game jumps
    // to 5 and does not show 4 late.
    world.run(1);
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "2", "3", "5"));
    // Question 6 is due at 50 and the clock reaches 50.2, so the jump has not moved the rest of
    // the schedule.
    world.run(4);
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "2", "3", "5", "6"));
}

TEST_F(QuestionQueue, QuestionListThatArrivesLateDelaysOnlyItsFirstQuestion) {
    pushTableInfo("tournament");
    // Pretends that the first question began seven seconds ago and, with its eight seconds, ends
    // in one. The second is due ten seconds after that beginning, so about three seconds from now.
    // It must appear within 4.2 seconds and not a full interval after the list arrived.
    const auto begun = static_cast<std::int64_t>(engine::unixTime()) - 7;
    deadline = begun + 8;
    sendList(true, {"1", "2"}, tag("scheduled_question_time", "10000"));
    world.run(4.2f);
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "2"));
}

TEST_F(QuestionQueue, SkipsNoQuestionWhenThePhonesClockIsWrongAndTheServersTimeArrivesLate) {
    // The request for the server's time stays unanswered until the test replies, so the game
    // starts with the phone's clock alone.
    world.xmppServer().on("game:iq:getgameservertime", [](practice::ClientConnection&, const practice::Element&) {});
    for (const int clockError : {-300, 300}) {
        SCOPED_TRACE(clockError);
        // Each pass needs a game that has not learned the server's time yet. The pointer still
        // refers to the previous login, so it is set again.
        world.restart();
        world.start();
        connection = &world.xmppServer().waitForLogin();
        pushTableInfo("tournament");
        // With an error of 300 the phone is five minutes ahead, and the deadline seems to have
        // passed long ago. With -300 it seems to be more than five minutes away. In neither case
        // may a question be skipped.
        const auto serverTime = static_cast<std::int64_t>(engine::unixTime()) - clockError;
        deadline = serverTime + 8;
        sendList(true, {"1", "2", "3", "4", "5"}, tag("scheduled_question_time", "10000"));
        world.run(11);
        EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "2"));

        // The server's time arrives after 11 seconds, in the middle of the round. The third
        // question is due at 20: it must still be waiting at 18 and be visible at 21, so learning
        // the time neither hurries nor delays it.
        connection->answer(connection->expectStanza("game:iq:getgameservertime"),
                           query("game:iq:getgameservertime", tag("server_time", std::to_string(serverTime))));
        world.run(7);
        EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "2"));
        world.run(3);
        EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "2", "3"));
    }
}

TEST_F(QuestionQueue, InsertsNewQuestionsBeforeTheLastQuestionExceptInTournaments) {
    pushTableInfo("public");
    // The first list shows question 1, and the second list, with new questions for the same round,
    // makes the game show question 2. Question 3 is then the last one waiting, and 4 and 5 go in
    // front of it.
    sendList(true, {"1", "2", "3"});
    sendList(false, {"4", "5"});
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "2"));
    showNextQuestions(3);
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "2", "4", "5", "3"));

    pushTableInfo("tournament");
    screens().clearRecords();
    sendList(true, {"1", "2", "3"});
    // The list names no interval, so the default applies. In 26 seconds it brings the second
    // question but not the third.
    world.run(26);
    sendList(false, {"4", "5"});  // The timer has already run, so it shows none of these questions.
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "2"));
    // In a tournament the new questions go to the end, so question 3 keeps its place before 4 and
    // 5.
    showNextQuestions(3);
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "2", "3", "4", "5"));
}

TEST_F(QuestionQueue, SortsAQuestionListByQuestionNumber) {
    pushTableInfo("tournament");
    // The numbers are out of order on purpose, and the entry without a number goes to the end. The
    // second list is sorted by itself and appended, so 4 and 5 come after the advertisement
    // instead of before it.
    sendList(true, {"3", "1", "2", "ad"});
    sendList(false, {"5", "4"});
    // Question 1 appears with the first list and question 2 with the second. Four more calls show
    // the other four entries.
    showNextQuestions(4);
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "2", "3", "ad", "4", "5"));
}

TEST_F(QuestionQueue, ShowsTheNextRelearningQuestionOnlyWhenThePlayerContinues) {
    pushTableInfo("relearning");
    sendList(true, {"1", "2"});
    // In other games a further list or the passing of time brings the next question. While
    // relearning, neither of them may do so.
    sendList(false, {"3"});
    world.run(30);
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1"));
}

TEST_F(QuestionQueue, DoesNotRepeatTheOpenQuestionAfterARejoin) {
    // Question 3 comes with the table's data, so the player sees it already. Both lists contain it
    // again, and it must not appear a second time, not even when time passes.
    rejoinTable("handle_answers", tag("question", tag("id", "3")));
    sendList(true, {"3"});
    sendList(true, {"3", "4"});
    world.run(30);
    EXPECT_THAT(shownQuestionIds(), IsEmpty());
    // The next request must skip 3 and show 4. The following list begins anew with question 1.
    showNextQuestions(1);
    sendList(true, {"1", "2"});
    EXPECT_THAT(shownQuestionIds(), ElementsAre("4", "1"));
}

TEST_F(QuestionQueue, ShowsAllNewQuestionsAfterARejoin) {
    struct Case {
        bool fresh;
        std::vector<std::string> list;
        std::vector<std::string> shown;
    };
    // Question 4 is open in each case. Higher numbers continue the game, whether they come as a
    // new list or as an addition. A list with 4, 1 and 2 also starts the next game, so 4 is left
    // out and the lower numbers are shown.
    for (const auto& [fresh, list, shown] :
         {Case{true, {"5", "6", "7"}, {"5", "6", "7"}},  // the next list of this game
          Case{true, {"4", "1", "2"}, {"1", "2"}},       // the next game begins
          Case{false, {"5", "6", "7"}, {"5", "6", "7"}}}) {
        SCOPED_TRACE(testing::PrintToString(list) + (fresh ? "" : ", more questions"));
        rejoinTable("handle_answers", tag("question", tag("id", "4")));
        // The cases share one recorder, so the ids from the previous case have to go.
        screens().clearRecords();
        sendList(fresh, list);
        // One minute is enough for three questions at the default interval, without any call for
        // the next one.
        world.run(60);
        EXPECT_EQ(shownQuestionIds(), shown);
    }
}

TEST_F(QuestionQueue, ShowsAllQuestionsToAPlayerWhoJoinsARunningGame) {
    // The player joins as a newcomer here and does not return to a seat. The reply has to come
    // from the table's own address.
    world.xmppServer().on("yarvel:iq:jointable",
                          [](practice::ClientConnection& player, const practice::Element& request) {
                              player.answer(request, query("yarvel:iq:jointable"), kTable);
                          });
    game().seatManager().joinPublicTable("public", "");
    world.processUntilIdle();
    // Question 2 is open, as in the tests of a rejoin, but this player has not seen it. It must
    // therefore be shown when the list arrives.
    pushTableInfo("public", "handle_answers", tag("question", tag("id", "2")));
    sendList(true, {"2", "3"});
    world.run(30);
    sendList(true, {"4", "5"});
    world.run(30);
    EXPECT_THAT(shownQuestionIds(), ElementsAre("2", "3", "4", "5"));
}

TEST_F(QuestionQueue, RoundResultCanShortenTheDeadlinesOrStartASurvey) {
    pushTableInfo("public");
    sendList(true, {"1", "2", "3", "4", "5", "survey"});
    // The saved time is given in milliseconds. For the question shown two steps later, the
    // deadline lies four seconds earlier than the list said.
    endRound(tag("time_saved", "2500"));
    showNextQuestions(2);
    EXPECT_EQ(model().question().questionUtcTimeout, deadline - 4);

    // The server's clock is set 300 seconds behind the phone's, so a deadline worked out from the
    // wrong clock would miss the expected value by minutes.
    const double serverTime = engine::unixTime() - 300;
    gameServer().answerOnce("getgameservertime",
                            tag("server_time", std::to_string(static_cast<std::int64_t>(serverTime))));
    game().configLoader().syncServerTime();
    world.processUntilIdle();
    // The survey is next, so questions 4 and 5 are passed over.
    endRound(tag("survey_next", "true"));
    world.run(8.5);
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "2", "3", "survey"));
    // The survey begins 8 seconds after the round result and lasts 15, counted in the server's
    // time. The tolerance of 2 covers rounding and the time that the test itself takes.
    EXPECT_NEAR(static_cast<double>(model().question().questionUtcTimeout), serverTime + 8 + 15, 2);
}

TEST_F(QuestionQueue, StopsAfterTheGameResultOrWhenTheTableChanges) {
    pushTableInfo("public");
    sendList(true, {"1", "2"});
    // Question 2 is still waiting at this point. The result must discard it, so the 30 seconds
    // that follow show nothing.
    pushFromTable("yarvel:iq:broadcast:results", "");
    world.run(30);
    sendList(true, {"1", "2"});
    // The second list starts again with question 1. The other table then makes its question 2
    // invalid, both for an explicit request and for the timer.
    pushTableInfo("public", "wait_for_players", "", kOtherTable);
    showNextQuestions(1);
    world.run(30);
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "1"));
}

TEST_F(QuestionQueue, ShowsTheRemainingQuestionsWhileOffline) {
    pushTableInfo("public");
    game().navigation().showGamePlayScene();
    world.processUntilIdle();
    sendList(true, {"1", "2"});
    world.xmppServer().refuseConnections();
    world.setNetwork(false);
    world.processUntilIdle();
    // Question 2 has already been received, so it needs no connection. The next call finds the
    // queue empty, and that is when the player is asked about the connection.
    showNextQuestions(1);
    EXPECT_THAT(shownQuestionIds(), ElementsAre("1", "2"));
    EXPECT_EQ(dialogQuestion(), "");
    showNextQuestions(1);
    EXPECT_EQ(dialogQuestion(), "Check your internet connection");
}

class Invitations : public ScriptedTableTest {
protected:
    // Builds a complete invitation. Further fields are appended, for example the destroy element
    // that withdraws it.
    void pushInvitation(const std::string& table, const std::string& more = {}) {
        pushFromTable("yarvel:iq:invitation",
                      tag("table_id", table) + tag("sender", "fb_42@quiz.test") + tag("msg", "Come") + more);
    }
    // The key identifies the tournament, the page opens on acceptance, and the text is for a
    // dialog during a game.
    void pushTournamentInvitation(const std::string& key, const std::string& page) {
        pushInvitation(kTable, tag("tabletype", "tournament") + tag("entry_key", key) + tag("goto_url", page) +
                                   tag("popup_msg", "It begins"));
    }
    void acceptLastInvitation() {
        // Copies the banner, as the list may change while the answer is handled.
        const Banner banner = screens().banners.back();
        banner.onAnswered(true);
    }
};

TEST_F(Invitations, PlayerReturnsToTheGameSelectionWhenTheInvitingTableIsFull) {
    pushInvitation(kTable, tag("tabletype", "party") + tag("table_invite_password", "77"));
    EXPECT_EQ(screens().banners.back().playerId, "fb_42@quiz.test");
    // The refusal must be ready before the banner is answered, because answering sends the reply.
    gameServer().refuseOnce("invitereply", "Full");
    acceptLastInvitation();
    // The game has begun to start and already has the type of the party when the refusal arrives.
    // All of this has to be undone by the return to the selection.
    EXPECT_TRUE(screens().wasCalled("lobby.startGame(0)"));
    EXPECT_EQ(game().table().getGameType(), "party");
    EXPECT_EQ(lastRequest("yarvel:iq:invitereply")["table_invite_password"].text, "77");
    EXPECT_TRUE(screens().wasCalled("lobby.resetBackToGameSelection()"));
    EXPECT_EQ(timedMessageText(), "Full");
}

TEST_F(Invitations, SendingRewardInvitationsShowsABannerUntilTheServerReplies) {
    // Without an error the reply is accepted; with one it is refused. The banner has to disappear
    // in both cases, while the message appears only for the refusal.
    for (const std::string error : {"", "Only once a day"}) {
        if (!error.empty()) gameServer().refuseOnce("shareviachips", error);
        game().invitations().sendInviteList({});
        EXPECT_THAT(bannerTexts(), ElementsAre("Sending Request"));
        world.processUntilIdle();
        EXPECT_THAT(bannerTexts(), IsEmpty());
        EXPECT_EQ(timedMessageText(), error);
    }
    EXPECT_EQ(requestCount("yarvel:iq:get:shareviachips"), 2u);
}

TEST_F(Invitations, AreHiddenWhenWithdrawnOrForTheCurrentTable) {
    pushInvitation(kTable);
    // The player takes a seat at the inviting table without using the banner, so the invitation is
    // pointless now and must disappear.
    pushTableInfo("tournament", "wait_for_players", tag("entry_key", "cup"));
    EXPECT_THAT(bannerTexts(), IsEmpty()) << "the player has already joined this table in another way";
    pushInvitation(kTable);
    // Three invitations that must stay hidden: one to the current table, one without a table, and
    // one whose key belongs to the tournament being played.
    pushInvitation("");
    pushTournamentInvitation("cup", "https://quiz.test/cup");
    EXPECT_THAT(bannerTexts(), IsEmpty());

    pushInvitation(kOtherTable);
    EXPECT_THAT(bannerTexts(), ElementsAre("Come"));
    // Withdrawing an invitation to another table removes its banner and leaves the current game
    // alone. The same push for the current table closes that table.
    pushInvitation(kOtherTable, "<destroy/>");
    EXPECT_THAT(bannerTexts(), IsEmpty());
    EXPECT_NE(game().table().currentGame(), nullptr);
    pushInvitation(kTable, "<destroy/>");
    EXPECT_EQ(game().table().currentGame(), nullptr);
}

TEST_F(Invitations, TournamentInvitationWithoutAnEntryKeyAppearsDuringAPublicGame) {
    pushTableInfo("public");
    // Neither the invitation nor the public table has a key. Two missing keys must not count as
    // the same tournament, or the banner would be hidden.
    pushTournamentInvitation("", "https://quiz.test/cup");
    EXPECT_THAT(bannerTexts(), ElementsAre("Come"));
}

TEST_F(Invitations, ShowTheNameOfTheInviterIfTheTextIsMissing) {
    const std::string invitation = tag("table_id", kTable) + tag("entry_key", "cup");
    const std::string inviter = tag("sendername", "Ben"), tournament = tag("tabletype", "tournament");
    // The invitation has no text, so the game makes one from the name and from the type of table.
    pushFromTable("yarvel:iq:invitation", invitation + inviter);
    pushFromTable("yarvel:iq:invitation", invitation + inviter + tournament);
    EXPECT_THAT(bannerTexts(), ElementsAre("Ben invites you to a game!", "Ben invites you to a tournament!"));
    screens().banners.clear();
    // Without a name the sentence has to be phrased differently.
    pushFromTable("yarvel:iq:invitation", invitation);
    EXPECT_THAT(bannerTexts(), ElementsAre("You are invited to a game!"));
    screens().banners.clear();
    // An Arabic name at the beginning would turn the whole sentence into right-to-left text. The
    // left-to-right mark in front of it comes first and sets the direction.
    pushFromTable("yarvel:iq:invitation", invitation + tag("sendername", "أحمد"));
    EXPECT_THAT(bannerTexts(), ElementsAre("\u200Eأحمد invites you to a game!")) << "the mark keeps the order of words";
}

TEST_F(Invitations, WithdrawnInvitationDoesNotCancelThePlayersSearchForAGame) {
    // The search stays open, as the server never replies to it. Withdrawing an invitation that the
    // player did not accept must not end it.
    gameServer().interceptOnce("jointable", [](practice::ClientConnection&, const practice::Element&) {});
    game().seatManager().joinPublicTable("public", "");
    pushInvitation(kOtherTable);
    pushInvitation(kOtherTable, "<destroy/>");
    EXPECT_TRUE(game().table().seatState().isJoiningOrReturningToTable());
}

// If the player does not continue, they have no table when the countdown of the result ends.
TEST_F(Invitations, WithdrawnInvitationDoesNotCloseTheGameResult) {
    pushTableInfo("public", "handle_answers");
    pushFromTable("yarvel:iq:broadcast:results", "");
    // Imitates the end of the countdown: the seat is given up and no table is current, but the
    // result is still on the screen.
    game().seatManager().leaveTable(kTable);
    game().table().clearCurrentGame();
    pushInvitation(kOtherTable);
    pushInvitation(kOtherTable, "<destroy/>");
    // Gives a mistaken change to the lobby the time to happen before the scene is checked.
    world.run(2);
    EXPECT_NE(game().screen().runningPlay(), nullptr);
}

TEST_F(Invitations, AreRequestedWhenTheLobbyOpensAndAfterALostConnection) {
    // A prepared answer serves one request only, so it has to be prepared again before the second
    // login.
    const auto keepTwo = [this] {
        gameServer().answerOnce("invitations",
                                tag("invitation", tag("tableid", kTable) + tag("msg", "First")) +
                                    tag("invitation", tag("tableid", kOtherTable) + tag("msg", "Second")));
    };
    keepTwo();
    game().navigation().showGameSelection();
    world.processUntilIdle();
    EXPECT_THAT(bannerTexts(), ElementsAre("First", "Second"));

    // Refused connections keep the game from returning at once, so the test can see that the
    // banners disappear while it is offline.
    world.xmppServer().refuseConnections();
    gameServer().disconnect();
    ASSERT_TRUE(world.runUntil([this] { return bannerTexts().empty(); }));
    // The answer must be in place before connections are accepted again, because the game asks
    // during the new login.
    keepTwo();
    world.xmppServer().acceptConnections();
    EXPECT_TRUE(world.runUntil([this] { return bannerTexts().size() == 2; }));
}

TEST_F(Invitations, AcceptingATournamentInvitationCanOpenADeepLink) {
    // The page may also be a link of the game itself; it is passed on like a web address.
    pushTournamentInvitation("cup", "quobiyarvel://play?tournament=start:cup");
    acceptLastInvitation();
    EXPECT_TRUE(screens().wasCalled("lobby.showWebView(quobiyarvel://play?tournament=start:cup)"));
}

TEST_F(Invitations, AcceptedTournamentInvitationOpensOnlyWebPages) {
    // An address with another scheme must be ignored although the player has accepted. The https
    // address after it shows that accepting works otherwise.
    pushTournamentInvitation("cup", "javascript:steal()");
    acceptLastInvitation();
    pushTournamentInvitation("cup", "https://quiz.test/cup");
    acceptLastInvitation();
    EXPECT_FALSE(screens().wasCalled("lobby.showWebView(javascript:steal())"));
    EXPECT_TRUE(screens().wasCalled("lobby.showWebView(https://quiz.test/cup)"));

    game().navigation().showGamePlayScene();
    world.processUntilIdle();
    // Answers the same banner again, now during a game. A page would cover the questions, so the
    // text appears first and the page opens only after OK.
    acceptLastInvitation();
    EXPECT_EQ(screens().dialogText(DialogSlot::OneButton), "It begins");
    EXPECT_FALSE(screens().wasCalled("play.showWebView(https://quiz.test/cup)"));
    screens().pressOk();
    EXPECT_TRUE(screens().wasCalled("play.showWebView(https://quiz.test/cup)"));
}

using Tournaments = ScriptedTableTest;
using Profiles = ScriptedTableTest;

TEST_F(Tournaments, PlayerIsRegisteredByARequestOrAPayment) {
    game().tournaments().setTournamentRegistrations({});
    // Prepares the reply and then sends the request. The server states separately whether the
    // player is registered, so "ok" alone does not mean a registration.
    const auto registerFor = [this](const std::string& id, const std::string& registered) {
        gameServer().answerOnce("notifyregistration",
                                tag("tour_id", id) + tag("reply", "ok") + tag("registration", registered));
        game().tournaments().notifyTournamentRegistration(id);
        world.processUntilIdle();
    };
    registerFor("free", "true");
    registerFor("paid", "false");
    EXPECT_TRUE(screens().wasCalled("lobby.notifyTournamentRegistration(free,ok)"));
    // Each id in the list is followed by a colon, so a single entry reads "free:". The tournament
    // that still has to be paid is missing.
    EXPECT_EQ(game().tournaments().getTournamentRegistrationInfoList(), "free:");
    EXPECT_FALSE(game().tournaments().getUserRegistartionStatus("paid"));

    // A payment is reported by a push without any request. Without a page its text appears as a
    // timed message; with one it needs a dialog, and OK opens the page.
    const std::string payment = tag("tour_id", "paid") + tag("reply", "Thanks");
    pushFromTable("yarvel:iq:paidregistration", payment);
    EXPECT_EQ(timedMessageText(), "Thanks");
    EXPECT_TRUE(screens().wasCalled("lobby.notifyTournamentRegistration(paid,Thanks)"));
    world.run(4);
    pushFromTable("yarvel:iq:paidregistration", payment + tag("redirection_url", "https://quiz.test/paid"));
    screens().pressOk();
    EXPECT_TRUE(screens().wasCalled("lobby.showWebView(https://quiz.test/paid)"));
    // The payment was reported twice, but the id appears once in the list.
    EXPECT_EQ(game().tournaments().getTournamentRegistrationInfoList(), "free:paid:");
}

TEST_F(Tournaments, PlayerLeavesATournamentOnlyByClosingThePageWithItsResult) {
    const std::string resultPage = tag("result_link", "https://quiz.test/cup");
    // No result means that the game is still running, while an empty one means that it has ended
    // without a page. The last case has both a tournament and a result page, and only then may
    // closing the page give up the seat.
    const struct {
        const char* name;
        const char* gameType;
        std::optional<std::string> result;
        bool leaves;
    } cases[] = {{"page during a public game", "public", std::nullopt, false},
                 {"page over the result of a public game", "public", "", false},
                 {"page during a tournament", "tournament", std::nullopt, false},
                 {"page over a tournament's result that has no page", "tournament", "", false},
                 {"page with the result", "tournament", resultPage, true}};
    game().navigation().showGamePlayScene();
    for (const auto& page : cases) {
        SCOPED_TRACE(page.name);
        pushTableInfo(page.gameType, "handle_answers");
        screens().isResultShown = page.result.has_value();
        if (page.result) pushFromTable("yarvel:iq:broadcast:results", *page.result);
        game().tournaments().webViewCloseButtonPressed();
        world.processUntilIdle();
        EXPECT_EQ(game().table().currentGame() == nullptr, page.leaves);
        // The requests of all cases add up, so the case that leaves has to remain the last one in
        // the list.
        EXPECT_EQ(requestCount("leavetable"), page.leaves ? 1u : 0u);
    }
}

TEST_F(Profiles, WebPageReceivesAllVCardsAsOneText) {
    // Two cards arrive as separate elements. The page expects one text, in which each card is
    // followed by a semicolon.
    gameServer().answerOnce("getimageurl_for_web", tag("vcard", "one") + tag("vcard", "two"));
    game().profiles().getVcardInfoForWeb({"1", "2"});
    world.processUntilIdle();
    EXPECT_TRUE(screens().wasCalled("lobby.notifyVcardInfoToWebView(one;two;)"));
}

TEST_F(Profiles, VCardChangesOnlyTheNameOfItsOwner) {
    pushTableInfo("public");
    // Anna starts with the name "A", so the change to her full name can be seen.
    const auto anna =
        g_mainApp->GetFriendStore().AddFriend(std::make_shared<CFriend>("A", "anna", "anna@quiz.test", ""));
    world.session().SignalVcardInfo(std::make_shared<VCardInfoStrt>(
        VCardInfoStrt{.avatar_path = "/anna.png", .nickname = "Anna", .fb_id = "anna", .domain = "quiz.test"}));
    EXPECT_EQ(anna->GetFriendName(), "Anna");
    EXPECT_NE(game().me().getMyName(), "Anna");
    EXPECT_TRUE(screens().wasCalled("lobby.updateParallaxPageView(anna@quiz.test, /anna.png, )"));
    EXPECT_TRUE(screens().wasCalled("lobby.updateAvatarForID(anna@quiz.test)"));

    // For a guest, a card with the id of the own account changes the own name. It is also saved,
    // so that it is known at the next start.
    settings().setText(keys::kGuestLogin, keys::kGuest);
    world.session().SignalVcardInfo(std::make_shared<VCardInfoStrt>(
        VCardInfoStrt{.nickname = "Owl", .fb_id = g_mainApp->GetClientSettings().user}));
    EXPECT_EQ(game().me().getMyName(), "Owl");
    EXPECT_EQ(settings().getText(keys::kGuestNickName), "Owl");
}

TEST_F(TableEvents, OlderLevelUpIsNotCelebratedAfterANewerOne) {
    // Reports a new level in the same way as the server does, together with the update of the
    // money.
    const auto rise = [this](const char* level) { pushFromTable("yarvel:iq:updatemoney", tag("level", level)); };
    rise("5");
    pushTableInfo("public", "ask_question");
    // This level arrives while a question is asked, so it is not a good moment for a message. The
    // next one arrives with the result on the screen.
    rise("6");
    screens().isResultShown = true;
    rise("7");
    // Gives the message about level 7 time to close, so the check below starts without an open
    // message.
    world.run(4);
    screens().isResultShown = false;
    const auto isOpen = [this] { return game().dialogs().findDialog(DialogSlot::TimedMessage) != nullptr; };
    EXPECT_FALSE(isOpen());
    // Returning to the lobby is the moment at which a level that was held back could still be
    // announced. Level 6 is outdated by then, so for five seconds no message may open.
    game().seatManager().leaveShownTableIfAny();
    game().navigation().goBackToGameSelection();
    EXPECT_FALSE(world.runUntil(isOpen, 5));
}

}  // namespace
