// Tests complete games against the practice server.

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/economy/achievements.h"
#include "controller/economy/wallet.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/play/party.h"
#include "controller/play/profiles.h"
#include "controller/play/questions.h"
#include "controller/play/seat_manager.h"
#include "controller/play/tournaments.h"
#include "controller/social/leaderboards.h"
#include "controller_test.h"
#include "practice/server.h"
#include "table/yarvel_game.h"

namespace {

// Keeps games short and predictable: three questions of kind "text", and robots with a probability
// of 0 of answering right. The counts of 3 in the tests below and the sure first place of a player
// who answers correctly rest on these values, so change them together.
GameWorld::Options makeShortGameOptions() {
    GameWorld::Options options;
    options.serverOptions.gameplay = {.robot_right_answer_probability = 0,
                                      .robots_send_emoticons = false,
                                      .max_questions_per_game = 3,
                                      .question_kinds = {"text"}};
    return options;
}

// Starts each test with a running world and offers the steps that several tests share. The aliases
// below are all this one class; they merely give the tests separate suite names, so a change here
// reaches all of them.
class WholeGameTest : public ControllerTest {
protected:
    WholeGameTest() : ControllerTest(makeShortGameOptions()) {}
    void SetUp() override { world.start(); }

    // Needs a current table, because the pointer is dereferenced unchecked. It looks the game up
    // at each call, so after a move to another table it refers to the new game; copy values that
    // must outlast such a move.
    const YarvelGame& model() { return *game().table().currentGame(); }
    // An error is shown in a message, or in a banner if a question may be open.
    bool isErrorShown(const std::string& error) {
        return timedMessageText() == error || screens().wasCalled("banners.show(" + error + ")");
    }
    // Checks for a game before it calls model(), since there may be no current table while the
    // condition is polled. The result is false if the state was not reached, and a caller has to
    // assert it.
    [[nodiscard]] bool runUntilState(TableState state) {
        return world.runUntil([=, this] { return game().table().currentGame() && model().getGameState() == state; });
    }
    // Plays on from any phase up to the game result, taking the right answers from the model. The
    // condition is polled many times during one question, so the last answered id is kept and each
    // new question gets one answer. A failed ASSERT here leaves this helper but not the calling
    // test.
    void answerCorrectlyToTheEnd() {
        std::string answered;
        ASSERT_TRUE(world.runUntil([&] {
            // Must be read afresh at each poll, as the open question changes while the world runs.
            const TableQuestion& open = model().question();
            if (model().getGameState() == TABLE_QUESTION && open.questionId != answered) {
                answered = open.questionId;
                game().questions().selectAnswer(open.correctAnswer, open.questionId);
            }
            return model().getGameState() == TABLE_GAME_RESULT;
        }));
        world.processUntilIdle();  // The balance follows the result.
    }
    // Drops the connection during a game and returns once the game has asked for its seat again
    // and the replies are handled. The caller can then compare the restored state at once.
    void reconnectToTable() {
        // A test may reconnect several times, so the wait compares with the count so far. If two
        // requests were sent earlier, it ends at the third.
        const std::size_t rejoins = requestCount("joinactivetable");
        // Later checks of calls and events then see just what the reconnection caused.
        screens().clearRecords();
        world.setNetwork(false);  // The game notices this at once, so no time passes at the table.
        world.setNetwork(true);
        ASSERT_TRUE(world.waitUntil([&] { return requestCount("joinactivetable") > rejoins; }));
        world.processUntilIdle();
    }
};

using PublicGame = WholeGameTest;
using TournamentGame = WholeGameTest;
using Reconnect = WholeGameTest;
using Party = WholeGameTest;
using AcceptedInvitation = WholeGameTest;
using OfflineRequest = WholeGameTest;
using PlayerProfile = WholeGameTest;

// Follows the coins through a whole game. With a ticket cost of 100, for example, the bid of 1000
// makes the stakes 1100; a win of 1500 would then leave the player 400 above the starting balance.
TEST_F(PublicGame, PaysThePotToTheWinner) {
    const std::int64_t coinsBefore = gameServer().playerInfo().coins;
    joinPublicTable();
    EXPECT_TRUE(screens().wasCalled("lobby.startGame(0)"));
    EXPECT_EQ(screens().events.front().eventCode, UiEvent::TableShown);

    ASSERT_TRUE(runUntilState(TABLE_BIDDING));
    // The own player stands first among the five. Other tests rely on this order when they take
    // the last player as an opponent.
    EXPECT_EQ(model().getPlayers().size(), 5u);
    EXPECT_TRUE(game().me().isMe(model().getPlayers().front()->playerId));
    EXPECT_EQ(game().table().getMaxNumberOfQuestionsInRound(), 3);
    // Taken as a copy because the name is compared again after the bidding phase. It is the second
    // category on offer, yet it has to come first among the final ones after the bid.
    const std::string category = model().bidding().biddingCategories.at(1).name;
    game().questions().sendBid({{category, "1000"}}, true);

    ASSERT_TRUE(runUntilState(TABLE_FINAL_CATEGORIES));
    EXPECT_EQ(model().bidding().finalCategories.at(0).category, category);
    const std::int64_t stakes = 1000 + model().getTicketCost();
    // Checked before any winnings arrive, so the difference is exactly the bid and the ticket.
    EXPECT_EQ(game().wallet().getMoneyInInt(), coinsBefore - stakes);

    game().navigation().showGamePlayScene();
    ASSERT_TRUE(runUntilState(TABLE_QUESTION));
    // Copied before the game goes on, because the server's current question will have changed by
    // the time the first answer is compared with it.
    const practice::CurrentQuestion first = *gameServer().currentQuestion();
    EXPECT_EQ(model().question().questionText, first.text);
    answerCorrectlyToTheEnd();
    // The server keeps the stanzas it received, so the first answer can still be examined after
    // the game has ended.
    const practice::Element answer = gameServer().receivedStanzas("yarvel:iq:answer").at(0)["query"];
    EXPECT_EQ(answer["answer"].text, first.right_answer);
    EXPECT_EQ(answer["id"].text, first.id);

    const YarvelGameResult& result = *model().getGameResultStruct();
    EXPECT_EQ(result.yourPosition, 1);
    EXPECT_EQ(result.totalCorrectAnswers, 3);
    EXPECT_GT(result.amountWon, stakes);
    // The first check proves the arithmetic in the game, the next one that the server arrives at
    // the same balance.
    EXPECT_EQ(game().wallet().getMoneyInInt(), coinsBefore - stakes + result.amountWon);
    EXPECT_EQ(game().wallet().getMoneyInInt(), gameServer().playerInfo().coins);
}

TEST_F(TournamentGame, CountsAllCorrectAnswersInItsResult) {
    game().tournaments().sendStartTournament("open");
    ASSERT_TRUE(runUntilState(TABLE_QUESTION));
    answerCorrectlyToTheEnd();
    EXPECT_EQ(model().getGameResultStruct()->totalCorrectAnswers, 3);
    const auto endsARound = [](const YarvelAnimations& event) {
        return event.eventCode == UiEvent::TournamentRoundResult;
    };
    // Counts over all events since the start, which works because nothing clears the records in
    // between. A tournament with three questions has to report three round results.
    EXPECT_EQ(std::count_if(screens().events.begin(), screens().events.end(), endsARound), 3);
}

// Breaks the connection while waiting, bidding, in a question, at a round result and after the
// game result. From the bidding phase on it is one and the same game, so the steps depend on their
// order.
TEST_F(Reconnect, RestoresTheTableInEveryPhaseOfAGame) {
    gameServer().setGameplay({.robot_count = 0});  // Without robots, the table keeps waiting for players.
    joinPublicTable();
    const std::string table = model().getTableId();
    reconnectToTable();
    EXPECT_EQ(model().getTableId(), table);
    EXPECT_EQ(model().getGameState(), TABLE_WAITING);

    // Passes a full set of gameplay values again. The robot count is not among them and so returns
    // to its default, which lets the next table fill up and start.
    gameServer().setGameplay(makeShortGameOptions().serverOptions.gameplay);
    joinPublicTable();
    ASSERT_TRUE(runUntilState(TABLE_BIDDING));
    game().questions().sendBid({{model().bidding().biddingCategories.at(0).name, "150"}}, true);
    // Lets the bid reach the server before the connection drops; otherwise there might be no
    // earlier bid to restore.
    world.processUntilIdle();
    reconnectToTable();
    EXPECT_EQ(model().getGameState(), TABLE_BIDDING);
    EXPECT_EQ(model().bidding().biddingCategories.at(0).previousBidAmount, "150");
    EXPECT_EQ(screens().events.back().eventCode, UiEvent::TableShown);
    EXPECT_NE(game().screen().runningLobby(), nullptr);

    ASSERT_TRUE(runUntilState(TABLE_QUESTION));
    reconnectToTable();
    // The test has not opened the play scene itself. Returning to a table with an open question
    // has to end there.
    EXPECT_NE(game().screen().runningPlay(), nullptr);
    EXPECT_EQ(model().question().questionId, gameServer().currentQuestion()->id);
    EXPECT_TRUE(screens().wasCalled("play.createElementsIfMissing()"));

    ASSERT_TRUE(runUntilState(TABLE_ROUND_RESULT));
    reconnectToTable();
    EXPECT_TRUE(screens().wasCalled("play.resetButtons()"));
    EXPECT_TRUE(screens().wasCalled("play.reSyncGame()"));

    // A question has passed unanswered above, so three correct answers cannot be expected here.
    // The balance is compared with the server's instead.
    answerCorrectlyToTheEnd();
    reconnectToTable();
    ASSERT_NE(model().getGameResultStruct(), nullptr);
    EXPECT_EQ(game().wallet().getMoneyInInt(), gameServer().playerInfo().coins);
    EXPECT_EQ(messageText(), "");
}

TEST_F(PublicGame, ShowsItsResultToAPlayerWhoLeftEarly) {
    playUntilFirstQuestion();
    // Leaving is tied to the table id: for a table other than the current one, no request may go
    // out.
    game().seatManager().leaveTable("another@table.test");
    world.processUntilIdle();
    EXPECT_EQ(requestCount("leavetable"), 0u);

    game().seatManager().leaveTable(model().getTableId());
    // The state changes at once, before the server has replied. The game result is still expected
    // afterwards, as the last event.
    EXPECT_EQ(model().getGameState(), TABLE_DESTROYED);
    world.processUntilIdle();
    EXPECT_EQ(gameServer().playerInfo().table, "");
    EXPECT_EQ(screens().events.back().eventCode, UiEvent::GameResult);
}

TEST_F(Party, RejectedJoinShowsTheReasonAndDeletesTheSavedPartyLink) {
    // Stored by hand so that the check at the end can show that the rejection removes it.
    settings().setText(keys::kPendingPartyCode, "9");
    game().seatManager().joinPublicTable("party", "9");
    EXPECT_EQ(messageText(), "Joining party . . .");
    // Without this, a return to the game selection during the join itself could pass for a
    // reaction to the rejection.
    screens().clearRecords();
    world.processUntilIdle();
    EXPECT_EQ(messageText(), "");
    EXPECT_EQ(timedMessageText(), "There is no party with this code.");
    EXPECT_TRUE(screens().wasCalled("lobby.resetBackToGameSelection()"));
    EXPECT_EQ(settings().getText(keys::kPendingPartyCode), "");
}

TEST_F(PublicGame, OffersMoreEnergyWhenThePlayerHasNone) {
    gameServer().setEnergy(0);
    addStoreProducts();
    // Declining comes first because nothing in the loop closes the store panel. In the reverse
    // order it could still be open when the declined offer is checked.
    for (const bool wanted : {false, true}) {
        game().seatManager().joinPublicTable("public", "");
        world.processUntilIdle();
        EXPECT_EQ(dialogQuestion(), "You are running out of energy. Get more energy");
        // Clears what the failed join recorded, so the check below sees just the effect of this
        // answer.
        screens().clearRecords();
        screens().answerQuestion(wanted);
        EXPECT_EQ(game().panels().isPanelOpen(PanelKind::EnergyStore), wanted);
        EXPECT_EQ(screens().wasCalled("lobby.resetBackToGameSelection()"), !wanted);
    }
}

TEST_F(Reconnect, ReturnsToTheGameSelectionWhenTheSeatIsLost) {
    for (const bool inPlay : {false, true}) {
        SCOPED_TRACE(inPlay ? "in the play scene" : "in the lobby");
        inPlay ? playUntilFirstQuestion() : joinPublicTable();
        // Refuses the first attempt to return and, before doing so, prepares the replies to the
        // next two requests. Arming the second refusal inside the handler keeps it for a later
        // attempt, so a retry cannot win the seat back.
        gameServer().interceptOnce("joinactivetable",
                                   [this](practice::ClientConnection& player, const practice::Element& request) {
                                       gameServer().answerOnce("activetable", "");
                                       gameServer().refuseOnce("joinactivetable", "No seat");
                                       player.refuse(request);
                                   });
        reconnectToTable();
        EXPECT_TRUE(world.runUntil([this] { return game().screen().runningLobby() != nullptr; }, 2));
        // Samples the timed message twice: after 2.5 it must still be shown, and after another
        // 2.5, at 5 in total, it must be gone.
        for (const bool isTold : {true, false}) {
            world.run(2.5f);
            EXPECT_EQ(timedMessageText() == "Error Joining Active Game", isTold);
        }
        EXPECT_EQ(game().table().currentGame(), nullptr);
        EXPECT_FALSE(game().table().seatState().isJoiningOrReturningToTable());
    }
}

TEST_F(Party, AdminCanRenameDelayAndStartTheParty) {
    game().party().createAPartyTable();
    EXPECT_EQ(messageText(), "Creating Party");
    world.processUntilIdle();
    EXPECT_EQ(messageText(), "");
    ASSERT_TRUE(model().isPartyAdmin());
    const std::string table = model().getTableId();

    // The admin is still alone at the table. The start is refused, and the timer in the lobby must
    // keep running.
    game().party().startTheParty(table);
    world.processUntilIdle();
    EXPECT_EQ(timedMessageText(), "A party needs two players.");
    EXPECT_FALSE(screens().wasCalled("lobby.unschedulePartyTimer()"));

    game().party().setPartyName(table, "Quiz night");
    // Read before the extension, since the expected time is this value plus 60. The lobby is told
    // 120, which fits a wait of 60 beforehand.
    const double start = model().getBeginGameWaitTime();
    game().party().extendStartPartyBy(table, 60);
    world.processUntilIdle();
    EXPECT_EQ(model().getPartyName(), "Quiz night");
    EXPECT_TRUE(screens().wasCalled("lobby.updatePartyName(Quiz night)"));
    EXPECT_EQ(model().getBeginGameWaitTime(), start + 60);
    EXPECT_TRUE(screens().wasCalled("lobby.updatePartyStartTime(120)"));
    EXPECT_EQ(messageText(), "");

    // The second player joins as time passes. This meets the rule that refused the first attempt,
    // so the same call now starts the game.
    ASSERT_TRUE(world.runUntil([this] { return model().getPlayers().size() == 2; }));
    EXPECT_THAT(screens().banners.back().text, testing::EndsWith(" has joined"));
    game().party().startTheParty(table);
    world.processUntilIdle();
    EXPECT_TRUE(screens().wasCalled("lobby.unschedulePartyTimer()"));
    EXPECT_EQ(model().getGameState(), TABLE_GAME_INFO);
}

TEST_F(Party, AdminSeesNoErrorWhenTheServerStartsThePartyAtTheSameMoment) {
    game().party().createAPartyTable();
    ASSERT_TRUE(world.runUntil([this] { return game().table().currentGame() && model().getPlayers().size() == 2; }));
    // Moves the server's clock without running the world, so the server can start the party while
    // the admin's own request is on its way.
    gameServer().advanceClock(58);
    game().party().startTheParty(model().getTableId());
    world.processUntilIdle();
    // Shows that the request was really sent; without it, the absence of an error would prove
    // nothing.
    EXPECT_EQ(requestCount("startgame"), 1u);
    EXPECT_EQ(model().getGameState(), TABLE_GAME_INFO);
    EXPECT_FALSE(isErrorShown("The party has started already."));
}

TEST_F(Party, ChallengedFriendsAreNotInvitedToTheNextTable) {
    joinPublicTable();
    // The challenge is sent from a public table, so it first leaves that table and gets a party
    // table. The two friends then travel in a single request addressed to the new table.
    game().party().sendPartyChallenge({"anna@quiz.test", "ben@quiz.test"});
    EXPECT_EQ(messageText(), "Sending Requests");
    world.processUntilIdle();
    EXPECT_EQ(requestCount("leavetable"), 1u);
    EXPECT_EQ(model().getTableType(), "party");
    ASSERT_EQ(requestCount("invitefriend"), 1u);
    const practice::Element invitation = gameServer().receivedStanzas("invitefriend").back();
    EXPECT_EQ(invitation.attribute("to"), model().getTableId());
    EXPECT_EQ(invitation["query"].children.size(), 2u);
    EXPECT_EQ(messageText(), "");

    joinPublicTable();
    // The count stays at 1, because the list of friends is used up by the first party.
    EXPECT_EQ(requestCount("invitefriend"), 1u);
}

TEST_F(Party, LoadingNoticeClosesWhenTheServerRejectsTheInvitations) {
    gameServer().refuseOnce("invitefriend", "Too many");
    game().party().sendPartyChallenge({"anna@quiz.test"});
    world.processUntilIdle();
    EXPECT_EQ(timedMessageText(), "Too many");
    world.run(4);
    // Joining both texts checks in one step that the timed message has run out and that no loading
    // notice is left behind it.
    EXPECT_EQ(timedMessageText() + messageText(), "");
}

TEST_F(Party, PlayerWhoJoinsLateCanWatchOrPlay) {
    game().seatManager().joinPublicTable("party", "2222");  // The game of this party has already begun.
    world.processUntilIdle();
    // Watching comes first because the records are not cleared between the passes. A recorded
    // activatePlayer call from playing would make the check for watching fail.
    for (const bool plays : {false, true}) {
        game().party().showLateJoinDialog("YA");
        EXPECT_EQ(screens().questionButtons(), "Start with YA|Watch till next round");
        screens().answerQuestion(plays);
        world.processUntilIdle();
        EXPECT_EQ(model().getMyStatus(), plays ? STATUS_PLAYING : STATUS_WATCHING);
        EXPECT_EQ(screens().wasCalled("play.activatePlayer(" + game().me().myBareJid() + ")"), plays);
        EXPECT_EQ(messageText(), "");
    }

    game().seatManager().leaveTable(model().getTableId());
    game().navigation().goBackToGameSelection();
    game().seatManager().joinPublicTable("party", "2222");
    world.processUntilIdle();
    game().party().showLateJoinDialog("YA");
    // This happens if the player has chosen to play before the table was joined.
    game().party().activatePlayer(model().getTableId(), true);
    world.processUntilIdle();
    // The dialog must close by itself, as it would otherwise ask for a choice that has already
    // been made.
    EXPECT_EQ(dialogQuestion(), "");
}

TEST_F(Party, LatecomerDoesNotPlayWhenTheServerRejectsTheLateJoin) {
    gameServer().refuseOnce("activatepartyjoin", "Too late");
    game().seatManager().joinPublicTable("party", "2222");
    // Set after the join is requested but before its reply is processed, so the choice has to wait
    // for the table. The refusal prepared above then meets the request that follows the join.
    game().seatManager().setJoinPlayerStateHTH(true);
    world.processUntilIdle();
    EXPECT_TRUE(isErrorShown("Too late"));
    EXPECT_EQ(model().getMyStatus(), STATUS_NOT_PLAYING);
}

TEST_F(Party, ChoiceToWatchAFriendDoesNotApplyAtTheNextTable) {
    game().seatManager().joinPublicTable("party", "2222");
    // Watching is sent as an activation with the value "false". The choice counts for one table:
    // the count of 1 must not grow when the next table is joined.
    game().seatManager().setWatchingPlayerStateHTH(true);
    world.processUntilIdle();
    ASSERT_EQ(requestCount("activatepartyjoin"), 1u);
    EXPECT_EQ(gameServer().receivedStanzas("activatepartyjoin").back()["query"]["activate"].text, "false");
    joinPublicTable();
    EXPECT_EQ(requestCount("activatepartyjoin"), 1u);
}

// Leaves two kinds of requests waiting, invitations and the choice to watch, by having both party
// joins fail. Neither may be sent once a public table is joined.
TEST_F(Party, PendingRequestsForARejectedPartyAreNotSentToTheNextTable) {
    gameServer().refuseOnce("jointable", "No party today");
    game().party().sendPartyChallenge({"anna@quiz.test"});
    world.processUntilIdle();
    // The prepared refusal is already used up, so this join fails because the server does not know
    // the code.
    game().seatManager().joinPublicTable("party", "no such code");
    game().seatManager().setWatchingPlayerStateHTH(true);
    world.processUntilIdle();

    joinPublicTable();
    EXPECT_EQ(requestCount("invitefriend"), 0u);
    EXPECT_EQ(requestCount("activatepartyjoin"), 0u);
    EXPECT_NE(model().getMyStatus(), STATUS_WATCHING);
}

TEST_F(AcceptedInvitation, DoesNotPreventReturningToTheLobbyWhenTheServerRejectsIt) {
    playUntilFirstQuestion();
    gameServer().triggerEvent(practice::ServerEvent::Invitation);
    world.processUntilIdle();
    // Has to be in place before the banner is answered, because answering sends the reply.
    gameServer().refuseOnce("invitereply", "Full");
    screens().banners.back().onAnswered(true);
    world.processUntilIdle();
    EXPECT_TRUE(isErrorShown("Full"));
    game().seatManager().leaveTable(model().getTableId());
    game().navigation().goBackToGameSelection();
    ASSERT_TRUE(world.runUntil([this] { return game().screen().runningLobby() != nullptr; }));
    EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
}

TEST_F(AcceptedInvitation, MovesThePlayerFromTheGameToTheFriendsTable) {
    playUntilFirstQuestion();
    const std::string first = model().getTableId();
    gameServer().triggerEvent(practice::ServerEvent::Invitation);
    world.processUntilIdle();
    // Kept as a copy so that the same invitation can be declined and then accepted, and its key
    // compared later, whatever banners follow. The key is the id of the friend's table.
    const Banner banner = screens().banners.back();
    banner.onAnswered(false);
    world.processUntilIdle();
    EXPECT_EQ(requestCount("invitereply"), 0u);

    banner.onAnswered(true);
    ASSERT_TRUE(world.runUntil([&] { return game().table().isCurrentTable(banner.key); }, 10));
    EXPECT_NE(banner.key, first);
    EXPECT_TRUE(world.runUntil([this] { return game().screen().runningLobby() != nullptr; }, 2));
    EXPECT_TRUE(screens().wasCalled("lobby.reSyncGame()")) << "the lobby opens the page of the new table";
    EXPECT_FALSE(game().table().seatState().isJoiningOrReturningToTable());
}

TEST_F(OfflineRequest, ShowsNoLoadingNotice) {
    playUntilFirstQuestion();
    // Comes before the network is cut, so that the game cannot connect again while the requests
    // are tried.
    world.xmppServer().refuseConnections();
    world.setNetwork(false);
    world.run(1);
    const std::string table = model().getTableId();
    const std::function<void()> requests[] = {
        [&] { game().profiles().getPlayerInfo(table, game().me().myBareJid()); },
        [&] { game().party().extendStartPartyBy(table, 60); },
        [&] { game().party().activatePlayer(table, true); },
        [&] { game().leaderboards().getLeaderBoard(true); },
        [&] { game().achievements().getAllAchievements(true); },
    };
    // Checks after each request, so that a loading notice is traced to the call that opened it.
    for (const auto& request : requests) {
        request();
        world.processUntilIdle();
        EXPECT_EQ(messageText(), "");
    }
}

TEST_F(PlayerProfile, LoadsItsDataInTheLobbyAndAtATable) {
    game().profiles().showInfoDialog();
    game().profiles().getPlayerInfo("", "");
    EXPECT_EQ(messageText(), "Loading");
    world.processUntilIdle();
    EXPECT_TRUE(screens().wasCalled("profile.updateProfileInfo(" + game().me().myBareJid() + ")"));
    EXPECT_EQ(messageText(), "");

    joinPublicTable();
    ASSERT_TRUE(runUntilState(TABLE_GAME_INFO));
    const std::string robot = model().getPlayers().back()->playerId;
    game().profiles().showInfoDialog();
    game().profiles().getPlayerInfo(model().getTableId(), robot);
    world.processUntilIdle();
    EXPECT_TRUE(screens().wasCalled("profile.updateProfileInfo(" + robot + ")"));

    // The info dialog from the previous request is still open, so this shows that a refusal closes
    // it and gives the reason in a message.
    gameServer().refuseOnce("playerinfo", "Unknown player");
    game().profiles().getPlayerInfo(model().getTableId(), robot);
    world.processUntilIdle();
    EXPECT_EQ(game().dialogs().findDialog(DialogSlot::Info), nullptr);
    EXPECT_EQ(timedMessageText(), "Unknown player");
}

TEST_F(PlayerProfile, IgnoresADelayedReplyAboutAnotherPlayer) {
    joinPublicTable();
    ASSERT_TRUE(runUntilState(TABLE_GAME_INFO));
    const auto open = [this](const std::string& player) {
        game().profiles().showInfoDialog();
        game().profiles().getPlayerInfo(model().getTableId(), player);
        world.processUntilIdle();
    };
    // Holds the reply back until the test calls it. The request is captured by value because the
    // handler's reference may not outlive the handler, while the client is captured by reference
    // and must still exist at the call.
    std::function<void()> answer;
    gameServer().interceptOnce(
        "playerinfo", [&answer](practice::ClientConnection& client, const practice::Element& request) {
            answer = [&client, request] { client.answer(request, "<query xmlns='yarvel:iq:playerinfo'/>"); };
        });
    open(model().getPlayers().back()->playerId);
    game().dialogs().dismissDialog(DialogSlot::Info);
    world.step();
    EXPECT_EQ(messageText(), "");
    // The interception applied to one request, so this profile is answered normally and is the one
    // on screen when the old reply arrives.
    open(game().me().myBareJid());
    screens().clearRecords();
    answer();
    world.processUntilIdle();
    // Not a single screen call may follow the late reply, which is why the records are cleared
    // just before it is delivered.
    EXPECT_THAT(screens().calls, testing::IsEmpty());
}

}  // namespace
