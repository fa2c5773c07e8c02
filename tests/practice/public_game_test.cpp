/*
 * Plays public games against a server object with a simulated clock and checks their timing,
 * money, scores and behaviour after lost connections. waitForPush() and waitForState() let the
 * clock run until the wanted thing happens, which is why exact times can be compared. lastPush()
 * and pushes() look only at stanzas already read, so a client must call readAll() after another
 * client has acted. Tickets and bids form a pot, and expectPotsPaidOut() closes many tests once
 * their games are over.
 */
#include <set>

#include "test_client.h"

namespace {

using namespace practice;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

class PublicGame : public testing::Test {
protected:
    // Takes the amount as text so that tests can send numbers that are negative or far too large.
    void bid(const std::string& category, const std::string& coins) {
        anna.sendTableRequest("bid",
                              "<bid>" + makeElement("category", category) + makeElement("amount", coins) + "</bid>");
    }
    // The settings are in place before the join. Without an argument they go back to their
    // defaults.
    void joinAndWaitForQuestion(const GameplaySettings& shape = {}) {
        game.setGameplay(shape);
        anna.join("public");
        anna.waitForPush("question");
    }
    // Returns an empty element if anna has no row in the result.
    Element findOwnResult(const Element& round_result) {
        for (const auto& row : childrenNamed(round_result["claim"], "player")) {
            if (row["playerid"].text == anna.id()) return row;
        }
        return {};
    }

    GameServer game{{.unix_start_time = noon}};
    TestClient anna{game, "anna"};
};

TEST_F(PublicGame, BiddingAndFirstQuestionStartOnTime) {
    anna.clearStanzas();
    const auto reply = anna.join("public");
    EXPECT_THAT(anna.receivedTopics(), ElementsAre("reply", "updatemoney", "tableinfo"));
    EXPECT_EQ(reply.attribute("from"), anna.table);
    // An account starts with 10 energy, and the join takes one at once. The coins for the ticket
    // are charged later.
    EXPECT_EQ(anna.lastPush("updatemoney")["energy"].text, "9");
    const auto table = anna.lastPush("tableinfo");
    EXPECT_EQ(table["tablestate"].text, "wait_for_players");
    EXPECT_EQ(table["player"]["playerid"].text, anna.id());
    EXPECT_EQ(table["player"]["player_state"].text, "playing");
    EXPECT_THAT(textsOf(childrenNamed(table, "powerup"), "id"), ElementsAre("50-50", "2nd chance", "public poll"));

    const auto info = anna.waitForPush("gameinfo");
    EXPECT_EQ(game.now(), noon + 5);
    // Four robots have taken seats within five seconds, which makes five tickets of 100 with
    // anna's.
    EXPECT_THAT(anna.pushes("playeradd"), SizeIs(4));
    EXPECT_THAT(textsOf(childrenNamed(info["players"], "player"), "ticketcost"),
                testing::AllOf(SizeIs(5), Each("100")));

    const auto offer = anna.waitForPush("bidcategory");
    EXPECT_EQ(game.now(), noon + 9);
    // Given in milliseconds. Bidding opens at noon + 9 and lasts 15 seconds, and the final
    // category comes one second later, at noon + 25.
    EXPECT_EQ(offer["timeout"].text, "15000");
    const auto categories = textsOf(childrenNamed(offer, "category"), "name");
    ASSERT_THAT(categories, SizeIs(6));
    // Bidding on the last category shows that its first place in the choice below comes from the
    // bid and not from the order of the offer.
    bid(categories.back(), "1500");

    const auto choice = anna.waitForPush("finalcategory");
    EXPECT_EQ(game.now(), noon + 25);
    // This is still the balance from the join. The charge for ticket and bid shows only in the
    // money below: 5000 - 100 - 1500 = 3400.
    EXPECT_THAT(anna.pushes("updatemoney"), SizeIs(1));
    const auto chosen = textsOf(childrenNamed(choice, "category"), "name");
    EXPECT_THAT(chosen, ElementsAre(categories.back(), testing::_, testing::_));
    EXPECT_EQ(choice["money"].text, "3400");
    // The announced pot must equal what the ledger has booked to the table.
    EXPECT_EQ(toNumber(choice["totalvalue"]), computeLedgerBalance(game, anna.table));

    const auto question = anna.waitForPush("question");
    // The question stays open for 17 seconds, so its deadline is noon + 48.
    EXPECT_EQ(toNumber(question["utc_timeout"]), noon + 31 + 17);
    EXPECT_EQ(question["extraques_type"].text, "false");
    EXPECT_THAT(chosen, Contains(question["topic"].text));
    const auto options = textsOf(childrenNamed(question, "option"), "text");
    EXPECT_THAT(options, SizeIs(4));
    // The right answer and the polled one are sent as texts, and both must match an option
    // exactly.
    EXPECT_THAT(options, Contains(question["correct_ans"].text));
    EXPECT_THAT(options, Contains(question["polled_ans"].text));
}

TEST_F(PublicGame, LastRemainingPlayerWinsThePotAndThenLevelsUp) {
    // Robots that are always wrong collect a letter with each question and are out after six, so
    // anna is left alone.
    game.setGameplay({.robot_right_answer_probability = 0});
    anna.join("public");
    const auto pot = toNumber(anna.waitForPush("finalcategory")["totalvalue"]);
    const auto results = anna.playToTheEnd(true);

    const auto rows = childrenNamed(results["allplayers"], "players");
    EXPECT_THAT(textsOf(rows, "result_type"), ElementsAre("win", "yarvel", "yarvel", "yarvel", "yarvel"));
    EXPECT_EQ(rows[0]["otherplayerid"].text, anna.id());
    // Six right answers, one for each question that the robots needed to drop out.
    EXPECT_EQ(rows[0]["answer"].text, "6");
    EXPECT_EQ(toNumber(results["amountwon"]), pot);
    // The pot includes anna's own ticket, so the ticket is subtracted first and the whole pot
    // added.
    EXPECT_EQ(anna.account().coins, 5000 - 100 + pot);
    EXPECT_EQ(results["timeout"].text, "15");
    expectPotsPaidOut(game);

    const auto order = anna.receivedTopics();
    // The client gets the results before the new balance, and the achievement last.
    EXPECT_THAT(std::vector(order.end() - 3, order.end()), ElementsAre("results", "updatemoney", "achivement"));
    EXPECT_THAT(textsOf(anna.pushes("updatemoney"), "level"), ElementsAre("1", "1", "2"));
}

TEST_F(PublicGame, RunnerUpGetsTheTicketPriceBack) {
    // With one robot that is always right and a single question, anna's wrong answer puts her
    // second.
    game.setGameplay({.robot_count = 1, .robot_right_answer_probability = 1, .max_questions_per_game = 1});
    anna.join("public");
    const auto results = anna.playToTheEnd(false);
    EXPECT_THAT(textsOf(childrenNamed(results["allplayers"], "players"), "result_type"),
                ElementsAre("win", "runner_up"));
    // The account went from 5000 to 4900 for the ticket, and the prize of 100 restores it.
    EXPECT_EQ(results["amountwon"].text, "100");
    EXPECT_EQ(anna.account().coins, 5000) << "the prize equals the price of the ticket";
    expectPotsPaidOut(game);
}

TEST_F(PublicGame, WrongMissingAndSlowestAnswersEarnAPenaltyLetter) {
    // The robots answer within 4 seconds, so the test can decide whether anna is the slowest or
    // the fastest.
    joinAndWaitForQuestion({.robot_right_answer_probability = 1, .max_robot_answer_seconds = 4});
    anna.answer(game.currentQuestion()->wrong_answer);
    auto result = anna.waitForPush("roundresult");
    EXPECT_EQ(findOwnResult(result)["answercorrect"].text, "false");
    EXPECT_THAT(textsOf(childrenNamed(result["claim"], "player"), "yarvel"), ElementsAre("Y", "", "", "", ""));
    // One announcement for each of the five players.
    EXPECT_THAT(anna.pushes("processanswer"), SizeIs(5));

    const auto deadline = toNumber(anna.waitForPush("question")["utc_timeout"]);
    // Silence costs the second letter. The round closes at most 1.5 seconds after the deadline.
    EXPECT_EQ(findOwnResult(anna.waitForPush("roundresult"))["answercorrect"].text, "notanswered");
    EXPECT_LE(game.now(), deadline + 1.5);

    anna.waitForPush("question");
    // Nine seconds are later than any robot's answer, so anna is right but slowest and gets her
    // third letter.
    game.advanceClock(9);
    anna.answer(game.currentQuestion()->right_answer);
    const auto answered = game.now();
    result = anna.waitForPush("roundresult");
    // Once everybody has answered, the result comes after two seconds and does not wait for the
    // deadline.
    EXPECT_EQ(game.now(), answered + 2);
    EXPECT_EQ(findOwnResult(result)["answercorrect"].text, "true");
    EXPECT_EQ(findOwnResult(result)["yarvel"].text, "YAR");

    anna.waitForPush("question");
    anna.answer(game.currentQuestion()->right_answer);
    result = anna.waitForPush("roundresult");
    EXPECT_EQ(result["fastest"].text, anna.id());
    // A right answer that is also the fastest adds no letter, and the earlier ones stay.
    EXPECT_EQ(findOwnResult(result)["yarvel"].text, "YAR");
}

TEST_F(PublicGame, PlayerCanChangeAnAnswerOnlyWithTheSecondChancePowerUp) {
    joinAndWaitForQuestion({.max_robot_answer_seconds = 3});
    anna.answer(game.currentQuestion()->wrong_answer);
    anna.answer(game.currentQuestion()->right_answer);
    // The first answer counts, so the right one sent after it changes nothing.
    EXPECT_EQ(findOwnResult(anna.waitForPush("roundresult"))["answercorrect"].text, "false");

    anna.waitForPush("question");
    anna.clearStanzas();
    anna.answer(game.currentQuestion()->wrong_answer);
    anna.sendTableRequest("notifypowerupused", makeElement("id", "2nd chance"));
    // The amounts follow the order of the table: 50-50, 2nd chance, public poll. Only the second
    // has gone down, from 3 to 2.
    EXPECT_THAT(textsOf(childrenNamed(anna.lastPush("powerupupdate"), "powerup"), "amount"),
                ElementsAre("3", "2", "3"));
    game.advanceClock(10);
    // The robots have answered within 3 seconds, so the round is open only because the power-up
    // took back anna's answer. value() would throw if it had ended.
    anna.answer(game.currentQuestion().value().right_answer);
    EXPECT_EQ(findOwnResult(anna.waitForPush("roundresult"))["answercorrect"].text, "true");
    // Anna has answered twice since the stanzas were cleared, but the count is still one for each
    // player.
    EXPECT_THAT(anna.pushes("processanswer"), SizeIs(5));

    // With none left, using the power-up is refused.
    game.setPowerUps("50-50", 0);
    EXPECT_NE(errorTextOf(anna.sendTableRequest("notifypowerupused", makeElement("id", "50-50"))), "");
}

TEST_F(PublicGame, PlayersCannotBidMoreCoinsThanTheyHave) {
    // With 250 coins the ticket takes 100, and the bid is cut to the remaining 150. With 30 the
    // ticket takes all of them, and nothing is left to bid.
    for (const auto& [balance, accepted_bid] : {std::pair(250, 150), std::pair(30, 0), std::pair(0, 0)}) {
        game.setCoins(balance);
        anna.join("public");
        const auto category = anna.waitForPush("bidcategory")["category"]["name"].text;
        // This amount does not fit into 32 bits. It must be limited to the balance, not wrap
        // around.
        bid(category, "9000000000000");
        EXPECT_EQ(anna.waitForPush("finalcategory")["money"].text, "0");
        EXPECT_EQ(toNumber(anna.playToTheEnd(false)["bidamount"]), accepted_bid);
        EXPECT_EQ(anna.account().coins, computeLedgerBalance(game, anna.id()));
    }
    expectPotsPaidOut(game);

    anna.join("public");
    // The ticket is paid after the join, so this balance is the one it is taken from: 500 - 100 =
    // 400. The negative bid neither costs coins nor adds any.
    game.setCoins(500);
    bid(anna.waitForPush("bidcategory")["category"]["name"].text, "-300");
    EXPECT_EQ(anna.waitForPush("finalcategory")["money"].text, "400");
}

TEST_F(PublicGame, PlayingAgainRequiresEnergyButNoNewJoinRequest) {
    game.setGameplay({.max_questions_per_game = 1});
    anna.join("public");
    anna.playToTheEnd(true);
    // Sent while the results are shown, this asks to stay for the next game.
    anna.sendTableRequest("nextround", makeElement("player_state", "online"));
    const auto deadline = toNumber(anna.lastPush("results")["utc_timeout"]);
    // Just enough for one more game, which takes it down to 0 below.
    game.setEnergy(1);
    const auto table = anna.waitForPush("tableinfo");
    EXPECT_NEAR(game.now(), deadline + 2, 1.5);
    EXPECT_EQ(table["tablestate"].text, "wait_for_players");
    // The new game starts with anna alone; the four robots have each given up their seat.
    EXPECT_THAT(childrenNamed(table, "player"), SizeIs(1));
    EXPECT_THAT(anna.pushes("updateseat"), SizeIs(4)) << "the robots have left the table";
    EXPECT_EQ(anna.account().energy, 0);

    anna.playToTheEnd(true);
    anna.sendTableRequest("nextround", makeElement("player_state", "online"));
    game.setEnergy(0);
    // The results are shown for 15 seconds. After 18 the next game would have begun, but without
    // energy the wish to stay ends in the loss of the seat.
    game.advanceClock(18);
    EXPECT_EQ(anna.account().table, "");
    EXPECT_EQ(errorTextOf(anna.join("public")), "Error! You do not have energy to play for now.");
    expectPotsPaidOut(game);

    game.setEnergy(5);
    anna.join("public");
    anna.waitForState("handle_answers");
    // An unexpected message, which the client may send after it has rejoined.
    anna.sendTableRequest("nextround", makeElement("player_state", "online"));
    anna.playToTheEnd(true);
    game.advanceClock(18);
    // The request in the middle of the game was not remembered as a wish to play again, so the
    // seat is gone after the results.
    EXPECT_EQ(anna.account().table, "");
}

TEST_F(PublicGame, LeavingTheTableCostsNoEnergyBeforeAnotherPlayerHasJoined) {
    anna.join("public");
    anna.sendTableRequest("leavetable");
    // Anna was still alone, so the energy for the join comes back.
    EXPECT_EQ(anna.lastPush("updatemoney")["energy"].text, "10");
    anna.join("public");
    // One second is enough for the first robot to sit down, and from then on leaving costs the
    // energy.
    game.advanceClock(1);
    anna.sendTableRequest("leavetable");
    EXPECT_EQ(anna.lastPush("updatemoney")["energy"].text, "9");
}

TEST_F(PublicGame, PlayerWhoQuitsEarlyGetsAResultWithoutAWinner) {
    joinAndWaitForQuestion();
    anna.sendTableRequest("leavetable");
    // The game goes on without anna, so the others have no final result yet. The row of the player
    // who left comes last.
    EXPECT_THAT(textsOf(childrenNamed(anna.lastPush("results")["allplayers"], "players"), "result_type"),
                ElementsAre("playing", "playing", "playing", "playing", "left"));
    game.advanceClock(600);  // The other players finish the game.
    expectPotsPaidOut(game);
}

TEST_F(PublicGame, DoesNotRepeatQuestionsFromThePlayersRecentGames) {
    // Robots that are always right keep every game going for its full six questions, so three
    // games ask 18.
    game.setGameplay({.robot_right_answer_probability = 1, .max_questions_per_game = 6});
    std::set<std::string> asked;
    for (int played = 0; played < 3; ++played) {
        // Otherwise the questions of the previous game would be inserted again and count as
        // repeats.
        anna.clearStanzas();
        anna.join("public");
        anna.playToTheEnd(true);
        for (const auto& question : anna.pushes("question")) {
            EXPECT_TRUE(asked.insert(question["question"].text).second) << question["question"].text;
        }
    }
    EXPECT_THAT(asked, SizeIs(18));
}

TEST_F(PublicGame, TwoPlayersSeeEachOtherJoinAnswerAndLeave) {
    anna.join("public");
    // By now robots have filled the table. Ben gets the seat of one of them, so the number of
    // players stays at five.
    game.advanceClock(4);
    TestClient ben(game, "ben");
    ben.join("public");
    anna.readAll();
    EXPECT_EQ(ben.table, anna.table);
    EXPECT_THAT(childrenNamed(ben.lastPush("tableinfo"), "player"), SizeIs(5));
    EXPECT_THAT(anna.lastPush("updateseat")["leave"].text, testing::EndsWith("@bot.quiz.example"));
    EXPECT_EQ(anna.lastPush("playeradd")["playerid"].text, ben.id());

    const auto question = anna.waitForPush("question");
    ben.sendChatMessage("//50-50");
    ben.answer(question["correct_ans"].text);
    anna.readAll();
    EXPECT_EQ(ben.lastPush("question")["id"].text, question["id"].text);
    EXPECT_EQ(anna.lastPush("message").attribute("from"), anna.table + "/ben");
    EXPECT_EQ(anna.lastPush("message")["body"].text, "//50-50");
    // The table passes a chat message on to the others but does not send it back to its author.
    EXPECT_THAT(ben.pushes("message"), IsEmpty());
    EXPECT_EQ(anna.lastPush("processanswer")["answer"]["player"]["playerid"].text, ben.id());

    ben.sendTableRequest("leavetable");
    anna.readAll();
    // Who leaves has no next game to wait for, so the results carry no waiting time.
    EXPECT_EQ(ben.lastPush("results")["timeout"].text, "0");
    EXPECT_EQ(childrenNamed(ben.lastPush("results")["allplayers"], "players").back()["result_type"].text, "left");
    EXPECT_EQ(anna.lastPush("updateseat")["leave"].text, ben.id());

    // Ben stays in the final list although he left during the first question.
    EXPECT_EQ(childrenNamed(anna.playToTheEnd(true)["allplayers"], "players").back()["otherplayerid"].text, ben.id());
    // He made no bid, so he has lost just the price of the ticket.
    EXPECT_EQ(ben.account().coins, 4900);
    expectPotsPaidOut(game);
}

TEST_F(PublicGame, RemovesAPlayerAfterSixUnansweredQuestions) {
    // The robots are never wrong, so the table still has players when anna is removed.
    joinAndWaitForQuestion({.robot_right_answer_probability = 1});
    EXPECT_NE(anna.waitForPush("tableupdate")["kill"].text, "");
    // Each missed question adds a letter, and the sixth ends her game. The robots then play on,
    // and their pot must be paid out too.
    EXPECT_THAT(anna.pushes("roundresult"), SizeIs(6));
    EXPECT_EQ(anna.account().table, "");
    game.advanceClock(600);
    expectPotsPaidOut(game);
}

TEST_F(PublicGame, PlayerCanRejoinInEveryPhaseAfterALostConnection) {
    game.setGameplay({.max_questions_per_game = 2});
    anna.join("public");
    const auto table = anna.table;
    // Lets the game reach a state, cuts the connection, and rejoins one second later. The table
    // must answer first and then describe itself in the same state. Calls must follow the order of
    // the game's phases, because waiting moves the clock forward.
    const auto reconnectInState = [&](const std::string& state) {
        anna.waitForState(state);
        game.disconnect();
        EXPECT_EQ(anna.connection->readToEnd(), "");
        game.advanceClock(1);
        anna.rejoinTable();
        EXPECT_EQ(anna.receivedTopics().at(0), "reply");
        EXPECT_EQ(anna.stanzas.at(1).attribute("from"), table);
        EXPECT_EQ(anna.lastPush("tableinfo")["tablestate"].text, state);
        return anna.lastPush("tableinfo");
    };

    // Only the first robot has arrived by this time, while the table is full in the next phase.
    EXPECT_THAT(childrenNamed(reconnectInState("wait_for_players"), "player"), SizeIs(2));
    EXPECT_THAT(childrenNamed(reconnectInState("bid_on_category"), "player"), SizeIs(5));

    bid(anna.waitForPush("bidcategory")["category"]["name"].text, "200");
    const auto bidding = reconnectInState("broadcast_bid")["categorys"];
    // One second of the 15 for bidding has passed.
    EXPECT_EQ(bidding["timeout"].text, "14000");
    // The table has remembered anna's bid of 200 on the first category.
    EXPECT_THAT(textsOf(childrenNamed(bidding, "category"), "previous_bid_amt"),
                ElementsAre("200", "", "", "", "", ""));
    // Ticket and bid are not charged until bidding ends. The next state shows 5000 - 100 - 200 =
    // 4700.
    EXPECT_EQ(anna.lastPush("tableinfo")["money"].text, "5000");

    EXPECT_EQ(reconnectInState("ask_question")["money"].text, "4700");

    const auto open = reconnectInState("handle_answers")["question"];
    EXPECT_EQ(open["totaltimeout"].text, "17000");
    // The question lasts 17 seconds, of which the lost connection has used one.
    EXPECT_EQ(open["timeout"].text, "16000");
    // Reports a wrong answer chosen while offline. It counts as her answer, so the right one sent
    // after it comes too late, and she gets the letter checked below.
    anna.sendTableRequest("offlineanswerslist", "<offline_data>" + makeElement("question_id", open["id"].text) +
                                                    makeElement("answer", game.currentQuestion()->wrong_answer) +
                                                    "</offline_data>");
    anna.answer(open["correct_ans"].text);

    const auto between = reconnectInState("handle_question_feedback");
    EXPECT_EQ(between["question"]["id"].text, open["id"].text);
    EXPECT_EQ(between["player"]["yarvel"].text, "Y");

    reconnectInState("results");
    // One of the 15 seconds has passed; the margin allows for rounding.
    EXPECT_NEAR(toNumber(anna.lastPush("results")["timeout"]), 14, 1);
    expectPotsPaidOut(game);
}

TEST_F(PublicGame, OfflinePlayerKeepsTheSeatButLateAnswersDoNotCount) {
    joinAndWaitForQuestion({.robot_right_answer_probability = 1});
    const auto first = *game.currentQuestion();
    game.disconnect();
    // Long enough for more than six questions. A connected player would have lost the seat by
    // then, but a disconnected one keeps it.
    game.advanceClock(8 * 22);
    anna.rejoinTable();
    EXPECT_EQ(anna.lastPush("tableinfo")["player"]["player_state"].text, "yarvel");
    // The answer names the first question, which closed long ago, so the final count of right
    // answers stays at 0.
    anna.answer(first.right_answer, first.id);
    EXPECT_EQ(anna.playToTheEnd(true)["totalcorrect"].text, "0");

    game.advanceClock(18);
    anna.logIn();
    // The seat does not outlast the results: no active table is reported, and rejoining is
    // refused.
    EXPECT_EQ(anna.sendRequest("game:iq:activetable")["query"]["table"].text, "");
    EXPECT_NE(errorTextOf(anna.sendRequest("game:iq:joinactivetable", makeElement("choice", "yes"), anna.table)), "");
}

TEST_F(PublicGame, SendsTheUrlsOfAllQuestionPicturesBeforeTheFirstQuestion) {
    joinAndWaitForQuestion({.max_questions_per_game = 5, .question_kinds = {"image"}});
    const auto links = childrenNamed(anna.lastPush("imagelink"), "questionlink");
    ASSERT_THAT(links, SizeIs(5));
    EXPECT_EQ(anna.lastPush("question")["type"].text, "image");
    // The links come in the order of the questions, so the first one belongs to the question just
    // asked.
    EXPECT_EQ(anna.lastPush("question")["link"].text, links[0]["url"].text);
    EXPECT_EQ(anna.lastPush("question")["id"].text, links[0]["questionid"].text);
}

// Plays a game and returns everything that the client has received. Leaves out stanzas with URLs, because the port of
// the web server changes with each run.
std::string playAndRecordGame(std::uint64_t seed) {
    GameServer game({.seed = seed, .unix_start_time = noon, .gameplay = {.question_kinds = {"text"}}});
    TestClient anna(game, "anna");
    anna.join("public");
    anna.playToTheEnd(true, 5);
    const auto questions = textsOf(anna.pushes("question"), "question");
    // A set drops duplicates, so equal sizes mean that no question came twice in this game.
    EXPECT_THAT(std::set(questions.begin(), questions.end()), SizeIs(questions.size()));
    EXPECT_THAT(anna.pushes("message"), Not(IsEmpty())) << "no robot sent an emoticon";
    expectPotsPaidOut(game);

    std::string text;
    for (const auto& stanza : anna.stanzas) text += stanza.source.find("http:") == text.npos ? stanza.source : "";
    return text;
}

TEST_F(PublicGame, AdvertisementAndSurveyQuestionsAppearOnceAndDoNotAffectTheScore) {
    // Prepares the extra questions for anna's next game, so it must come before the join.
    ASSERT_EQ(httpGet(game.url("/prepare?what=1&who=" + anna.id())).status, 200);
    joinAndWaitForQuestion(
        {.robot_right_answer_probability = 0, .max_questions_per_game = 2, .question_kinds = {"text"}});
    // The settings allow only text questions, so the video comes from the preparation.
    const auto video = anna.lastPush("question");
    EXPECT_EQ(video["type"].text, "video");
    EXPECT_EQ(anna.lastPush("imagelink")["questionlink"]["video_url"].text, video["video_link"].text);
    EXPECT_EQ(httpGet(video["video_link"].text).status, 200);

    // Anna lets the video question pass without an answer, which explains her letter in the
    // results.
    EXPECT_THAT(childrenNamed(anna.waitForPush("question"), "alternate_option"), SizeIs(3));
    // The answer to the advertisement is not a correct answer, and not a late answer to the video question either.
    anna.answer("");
    EXPECT_EQ(anna.waitForPush("question")["extraques_type"].text, "survey");
    // Only the video question has had a result; the advertisement was not scored.
    EXPECT_THAT(anna.pushes("roundresult"), SizeIs(1));
    game.disconnect();
    anna.rejoinTable();
    EXPECT_EQ(anna.lastPush("tableinfo")["question"]["extraques_type"].text, "survey");
    // The survey is still open after rejoining, and the extra questions do not raise the maximum.
    EXPECT_EQ(anna.lastPush("tableinfo")["maxnumofquestions"].text, "2");

    const auto second = anna.waitForPush("question");
    // The advertisement and the survey are not numbered, so this is question 2 after the video.
    EXPECT_EQ(second["questionNumber"].text, "2");
    anna.answer(second["correct_ans"].text);
    const auto results = anna.waitForPush("results");
    EXPECT_EQ(results["totalq"].text, "2");
    // The one right answer is to the last question.
    EXPECT_EQ(results["totalcorrect"].text, "1");
    EXPECT_EQ(results["yarvel"].text, "Y");
    expectPotsPaidOut(game);

    anna.clearStanzas();
    anna.join("public");
    anna.playToTheEnd(true);
    // The prepared questions were used up by the first game, and the second has just its two text
    // questions.
    EXPECT_THAT(textsOf(anna.pushes("question"), "type"), ElementsAre("text", "text"));
}

TEST(RandomSeed, GamesWithTheSameSeedSendTheSameMessages) {
    EXPECT_EQ(playAndRecordGame(5), playAndRecordGame(5));
    // Each call starts a new server, so equal texts can come only from the seed. Another seed must
    // change the game, or the comparison above would prove little.
    EXPECT_NE(playAndRecordGame(5), playAndRecordGame(6));
}

TEST_F(PublicGame, TiedPlayersShareTheWholePot) {
    // Without robots the table stays in its waiting state, even for a minute, until ben comes.
    game.setGameplay({.robot_count = 0, .max_questions_per_game = 2});
    TestClient ben(game, "ben");
    anna.join("public");
    game.advanceClock(60);
    EXPECT_EQ(anna.account().table_state, "wait_for_players");
    ben.join("public");
    // The odd bid gives a pot that cannot be halved: 100 + 100 + 51 = 251.
    bid(anna.waitForPush("bidcategory")["category"]["name"].text, "51");

    const auto rows = childrenNamed(anna.waitForPush("results")["allplayers"], "players");
    // Neither player answers a question, so both lose equally and the game is a draw.
    EXPECT_THAT(textsOf(rows, "result_type"), Each("draw"));
    // The shares are 126 and 125. The odd coin goes to anna, and none is left in the pot.
    EXPECT_EQ(anna.account().coins, 5000 - 151 + 126);
    EXPECT_EQ(ben.account().coins, 5000 - 100 + 125);
}

}  // namespace
