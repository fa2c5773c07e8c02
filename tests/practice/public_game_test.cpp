#include <set>

#include "guest.h"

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
    void bid(const std::string& category, const std::string& coins) {
        anna.tell("bid", "<bid>" + field("category", category) + field("amount", coins) + "</bid>");
    }
    void sitDownToTheFirstQuestion(const Shape& shape = {}) {
        game.shape(shape);
        anna.join("public");
        anna.await("question");
    }
    Element ownRow(const Element& round_result) {
        for (const auto& row : each(round_result["claim"], "player")) {
            if (row["playerid"].text == anna.id()) return row;
        }
        return {};
    }

    Game game{{.start_time = noon}};
    Guest anna{game, "anna"};
};

TEST_F(PublicGame, GoesFromTheJoinToTheFirstQuestionAtTheClientsPace) {
    anna.forget();
    const auto reply = anna.join("public");
    EXPECT_THAT(anna.order(), ElementsAre("reply", "updatemoney", "tableinfo"));
    EXPECT_EQ(reply.attribute("from"), anna.table);
    EXPECT_EQ(anna.last("updatemoney")["energy"].text, "9");
    const auto table = anna.last("tableinfo");
    EXPECT_EQ(table["tablestate"].text, "wait_for_players");
    EXPECT_EQ(table["player"]["playerid"].text, anna.id());
    EXPECT_EQ(table["player"]["player_state"].text, "playing");
    EXPECT_THAT(texts(each(table, "powerup"), "id"), ElementsAre("50-50", "2nd chance", "public poll"));

    const auto info = anna.await("gameinfo");
    EXPECT_EQ(game.now(), noon + 5);
    EXPECT_THAT(anna.all("playeradd"), SizeIs(4));
    EXPECT_THAT(texts(each(info["players"], "player"), "ticketcost"), testing::AllOf(SizeIs(5), Each("100")));

    const auto offer = anna.await("bidcategory");
    EXPECT_EQ(game.now(), noon + 9);
    EXPECT_EQ(offer["timeout"].text, "15000");
    const auto categories = texts(each(offer, "category"), "name");
    ASSERT_THAT(categories, SizeIs(6));
    bid(categories.back(), "1500");

    const auto choice = anna.await("finalcategory");
    EXPECT_EQ(game.now(), noon + 25);
    EXPECT_THAT(anna.all("updatemoney"), SizeIs(1));
    const auto chosen = texts(each(choice, "category"), "name");
    EXPECT_THAT(chosen, ElementsAre(categories.back(), testing::_, testing::_));
    EXPECT_EQ(choice["money"].text, "3400");
    EXPECT_EQ(number(choice["totalvalue"]), balanceByLedger(game, anna.table));

    const auto question = anna.await("question");
    EXPECT_EQ(number(question["utc_timeout"]), noon + 31 + 17);
    EXPECT_EQ(question["extraques_type"].text, "false");
    EXPECT_THAT(chosen, Contains(question["topic"].text));
    const auto options = texts(each(question, "option"), "text");
    EXPECT_THAT(options, SizeIs(4));
    EXPECT_THAT(options, Contains(question["correct_ans"].text));
    EXPECT_THAT(options, Contains(question["polled_ans"].text));
}

TEST_F(PublicGame, TheLastOneLeftTakesThePotAndHearsOfTheNewLevelAfterTheResult) {
    game.shape({.skill = 0});
    anna.join("public");
    const auto pot = number(anna.await("finalcategory")["totalvalue"]);
    const auto results = anna.playToTheEnd(true);

    const auto rows = each(results["allplayers"], "players");
    EXPECT_THAT(texts(rows, "result_type"), ElementsAre("win", "yarvel", "yarvel", "yarvel", "yarvel"));
    EXPECT_EQ(rows[0]["otherplayerid"].text, anna.id());
    EXPECT_EQ(rows[0]["answer"].text, "6");
    EXPECT_EQ(number(results["amountwon"]), pot);
    EXPECT_EQ(anna.account().coins, 5000 - 100 + pot);
    EXPECT_EQ(results["timeout"].text, "15");
    expectPotsSettled(game);

    // The server announces the new level only after the player has opened the treasure chest.
    game.advance(5);
    anna.listen();
    const auto order = anna.order();
    EXPECT_THAT(std::vector(order.end() - 4, order.end()),
                ElementsAre("updatemoney", "results", "achivement", "updatemoney"));
    EXPECT_THAT(texts(anna.all("updatemoney"), "level"), ElementsAre("1", "1", "1", "2"));
}

TEST_F(PublicGame, ARunnerUpGetsAPrizeFromTheHouse) {
    game.shape({.robots = 1, .skill = 1, .questions = 1});
    anna.join("public");
    const auto results = anna.playToTheEnd(false);
    EXPECT_THAT(texts(each(results["allplayers"], "players"), "result_type"), ElementsAre("win", "runner_up"));
    EXPECT_EQ(results["amountwon"].text, "100");
    EXPECT_EQ(anna.account().coins, 5000) << "as much as the ticket cost";
    expectPotsSettled(game);
}

TEST_F(PublicGame, LettersGoToTheWrongTheSilentAndElseTheSlowest) {
    sitDownToTheFirstQuestion({.skill = 1, .slowest_answer = 4});
    anna.answer(game.question()->wrong);
    auto result = anna.await("roundresult");
    EXPECT_EQ(ownRow(result)["answercorrect"].text, "false");
    EXPECT_THAT(texts(each(result["claim"], "player"), "yarvel"), ElementsAre("Y", "", "", "", ""));
    EXPECT_THAT(anna.all("processanswer"), SizeIs(5));

    const auto deadline = number(anna.await("question")["utc_timeout"]);
    EXPECT_EQ(ownRow(anna.await("roundresult"))["answercorrect"].text, "notanswered");
    EXPECT_LE(game.now(), deadline + 1.5);

    anna.await("question");
    game.advance(9);
    anna.answer(game.question()->right);
    const auto answered = game.now();
    result = anna.await("roundresult");
    EXPECT_EQ(game.now(), answered + 2);
    EXPECT_EQ(ownRow(result)["answercorrect"].text, "true");
    EXPECT_EQ(ownRow(result)["yarvel"].text, "YAR");

    anna.await("question");
    anna.answer(game.question()->right);
    result = anna.await("roundresult");
    EXPECT_EQ(result["fastest"].text, anna.id());
    EXPECT_EQ(ownRow(result)["yarvel"].text, "YAR");
}

TEST_F(PublicGame, TheFirstAnswerStandsUnlessASecondChanceIsSpent) {
    sitDownToTheFirstQuestion({.slowest_answer = 3});
    anna.answer(game.question()->wrong);
    anna.answer(game.question()->right);
    EXPECT_EQ(ownRow(anna.await("roundresult"))["answercorrect"].text, "false");

    anna.await("question");
    anna.forget();
    anna.answer(game.question()->wrong);
    anna.tell("notifypowerupused", field("id", "2nd chance"));
    EXPECT_THAT(texts(each(anna.last("powerupupdate"), "powerup"), "amount"), ElementsAre("3", "2", "3"));
    game.advance(10);
    anna.answer(game.question().value().right);
    EXPECT_EQ(ownRow(anna.await("roundresult"))["answercorrect"].text, "true");
    EXPECT_THAT(anna.all("processanswer"), SizeIs(5));

    game.setPowerUps("50-50", 0);
    EXPECT_NE(refusalOf(anna.tell("notifypowerupused", field("id", "50-50"))), "");
}

TEST_F(PublicGame, BidsAreCutToThePurseAndNobodyIsTooPoorToPlay) {
    for (const auto& [purse, bid_taken] : {std::pair(250, 150), std::pair(30, 0), std::pair(0, 0)}) {
        game.setCoins(purse);
        anna.join("public");
        const auto category = anna.await("bidcategory")["category"]["name"].text;
        bid(category, "9000000000000");
        EXPECT_EQ(anna.await("finalcategory")["money"].text, "0");
        EXPECT_EQ(number(anna.playToTheEnd(false)["bidamount"]), bid_taken);
        EXPECT_EQ(anna.account().coins, balanceByLedger(game, anna.id()));
    }
    expectPotsSettled(game);

    anna.join("public");
    game.setCoins(500);
    bid(anna.await("bidcategory")["category"]["name"].text, "-300");
    EXPECT_EQ(anna.await("finalcategory")["money"].text, "400");
}

TEST_F(PublicGame, PlayAgainNeedsNoJoinButEnergy) {
    game.shape({.questions = 1});
    anna.join("public");
    anna.playToTheEnd(true);
    anna.tell("nextround", field("player_state", "online"));
    const auto deadline = number(anna.last("results")["utc_timeout"]);
    game.setEnergy(1);
    const auto table = anna.await("tableinfo");
    EXPECT_NEAR(game.now(), deadline + 2, 1.5);
    EXPECT_EQ(table["tablestate"].text, "wait_for_players");
    EXPECT_THAT(each(table, "player"), SizeIs(1));
    EXPECT_THAT(anna.all("updateseat"), SizeIs(4)) << "the robots have said goodbye";
    EXPECT_EQ(anna.account().energy, 0);

    anna.playToTheEnd(true);
    anna.tell("nextround", field("player_state", "online"));
    game.setEnergy(0);
    game.advance(18);
    EXPECT_EQ(anna.account().table, "");
    EXPECT_EQ(refusalOf(anna.join("public")), "Error! You do not have energy to play for now.");
    expectPotsSettled(game);

    game.setEnergy(5);
    anna.join("public");
    anna.awaitState("handle_answers");
    // An unexpected message, which the client may send after it has rejoined.
    anna.tell("nextround", field("player_state", "online"));
    anna.playToTheEnd(true);
    game.advance(18);
    EXPECT_EQ(anna.account().table, "");
}

TEST_F(PublicGame, ASearchCostsNothingUntilSomebodyHasCome) {
    anna.join("public");
    anna.tell("leavetable");
    EXPECT_EQ(anna.last("updatemoney")["energy"].text, "10");
    anna.join("public");
    game.advance(1);
    anna.tell("leavetable");
    EXPECT_EQ(anna.last("updatemoney")["energy"].text, "9");
}

TEST_F(PublicGame, WhoQuitsSeesNoWinnerYet) {
    sitDownToTheFirstQuestion();
    anna.tell("leavetable");
    EXPECT_THAT(texts(each(anna.last("results")["allplayers"], "players"), "result_type"),
                ElementsAre("playing", "playing", "playing", "playing", "left"));
    game.advance(600);  // The other players finish the game.
    expectPotsSettled(game);
}

TEST_F(PublicGame, BringsNoQuestionAgainThatAPlayerHadLately) {
    game.shape({.skill = 1, .questions = 6});
    std::set<std::string> asked;
    for (int played = 0; played < 3; ++played) {
        anna.forget();
        anna.join("public");
        anna.playToTheEnd(true);
        for (const auto& question : anna.all("question")) {
            EXPECT_TRUE(asked.insert(question["question"].text).second) << question["question"].text;
        }
    }
    EXPECT_THAT(asked, SizeIs(18));
}

TEST_F(PublicGame, TwoPeopleShareATableAndOneLeaves) {
    anna.join("public");
    game.advance(4);
    Guest ben(game, "ben");
    ben.join("public");
    anna.listen();
    EXPECT_EQ(ben.table, anna.table);
    EXPECT_THAT(each(ben.last("tableinfo"), "player"), SizeIs(5));
    EXPECT_THAT(anna.last("updateseat")["leave"].text, testing::EndsWith("@bot.quiz.example"));
    EXPECT_EQ(anna.last("playeradd")["playerid"].text, ben.id());

    const auto question = anna.await("question");
    ben.say("//50-50");
    ben.answer(question["correct_ans"].text);
    anna.listen();
    EXPECT_EQ(ben.last("question")["id"].text, question["id"].text);
    EXPECT_EQ(anna.last("message").attribute("from"), anna.table + "/ben");
    EXPECT_EQ(anna.last("message")["body"].text, "//50-50");
    EXPECT_THAT(ben.all("message"), IsEmpty());
    EXPECT_EQ(anna.last("processanswer")["answer"]["player"]["playerid"].text, ben.id());

    ben.tell("leavetable");
    anna.listen();
    EXPECT_EQ(ben.last("results")["timeout"].text, "0");
    EXPECT_EQ(each(ben.last("results")["allplayers"], "players").back()["result_type"].text, "left");
    EXPECT_EQ(anna.last("updateseat")["leave"].text, ben.id());

    EXPECT_EQ(each(anna.playToTheEnd(true)["allplayers"], "players").back()["otherplayerid"].text, ben.id());
    EXPECT_EQ(ben.account().coins, 4900);
    expectPotsSettled(game);
}

TEST_F(PublicGame, TheSixthMissInARowEndsTheSeat) {
    sitDownToTheFirstQuestion({.skill = 1});
    EXPECT_NE(anna.await("tableupdate")["kill"].text, "");
    EXPECT_THAT(anna.all("roundresult"), SizeIs(6));
    EXPECT_EQ(anna.account().table, "");
    game.advance(600);
    expectPotsSettled(game);
}

TEST_F(PublicGame, AfterACutLineEachStateComesBack) {
    game.shape({.questions = 2});
    anna.join("public");
    const auto table = anna.table;
    const auto cutAndComeBack = [&](const std::string& state) {
        anna.awaitState(state);
        game.cutLine();
        EXPECT_EQ(anna.line->hearAll(), "");
        game.advance(1);
        anna.comeBack();
        EXPECT_EQ(anna.order().at(0), "reply");
        EXPECT_EQ(anna.stanzas.at(1).attribute("from"), table);
        EXPECT_EQ(anna.last("tableinfo")["tablestate"].text, state);
        return anna.last("tableinfo");
    };

    EXPECT_THAT(each(cutAndComeBack("wait_for_players"), "player"), SizeIs(2));
    EXPECT_THAT(each(cutAndComeBack("bid_on_category"), "player"), SizeIs(5));

    bid(anna.await("bidcategory")["category"]["name"].text, "200");
    const auto bidding = cutAndComeBack("broadcast_bid")["categorys"];
    EXPECT_EQ(bidding["timeout"].text, "14000");
    EXPECT_THAT(texts(each(bidding, "category"), "previous_bid_amt"), ElementsAre("200", "", "", "", "", ""));
    EXPECT_EQ(anna.last("tableinfo")["money"].text, "5000");

    EXPECT_EQ(cutAndComeBack("ask_question")["money"].text, "4700");

    const auto open = cutAndComeBack("handle_answers")["question"];
    EXPECT_EQ(open["totaltimeout"].text, "17000");
    EXPECT_EQ(open["timeout"].text, "16000");
    anna.tell("offlineanswerslist", "<offline_data>" + field("question_id", open["id"].text) +
                                        field("answer", game.question()->wrong) + "</offline_data>");
    anna.answer(open["correct_ans"].text);

    const auto between = cutAndComeBack("handle_question_feedback");
    EXPECT_EQ(between["question"]["id"].text, open["id"].text);
    EXPECT_EQ(between["player"]["yarvel"].text, "Y");

    cutAndComeBack("results");
    EXPECT_NEAR(number(anna.last("results")["timeout"]), 14, 1);
    expectPotsSettled(game);
}

TEST_F(PublicGame, WhoIsAwayKeepsTheSeatToTheEndButLateAnswersDoNotCount) {
    sitDownToTheFirstQuestion({.skill = 1});
    const auto first = *game.question();
    game.cutLine();
    game.advance(8 * 22);
    anna.comeBack();
    EXPECT_EQ(anna.last("tableinfo")["player"]["player_state"].text, "yarvel");
    anna.answer(first.right, first.id);
    EXPECT_EQ(anna.playToTheEnd(true)["totalcorrect"].text, "0");

    game.advance(18);
    anna.logIn();
    EXPECT_EQ(anna.ask("game:iq:activetable")["query"]["table"].text, "");
    EXPECT_NE(refusalOf(anna.ask("game:iq:joinactivetable", field("choice", "yes"), anna.table)), "");
}

TEST_F(PublicGame, PicturesAreAnnouncedBeforeTheSceneChanges) {
    sitDownToTheFirstQuestion({.questions = 5, .kinds = {"image"}});
    const auto links = each(anna.last("imagelink"), "questionlink");
    ASSERT_THAT(links, SizeIs(5));
    EXPECT_EQ(anna.last("question")["type"].text, "image");
    EXPECT_EQ(anna.last("question")["link"].text, links[0]["url"].text);
    EXPECT_EQ(anna.last("question")["id"].text, links[0]["questionid"].text);
}

// Plays a game and returns everything that the client has received. Leaves out stanzas with URLs, because the port of
// the web server changes with each run.
std::string transcriptOfAGame(std::uint64_t seed) {
    Game game({.seed = seed, .start_time = noon, .shape = {.kinds = {"text"}}});
    Guest anna(game, "anna");
    anna.join("public");
    anna.playToTheEnd(true, 5);
    const auto questions = texts(anna.all("question"), "question");
    EXPECT_THAT(std::set(questions.begin(), questions.end()), SizeIs(questions.size()));
    EXPECT_THAT(anna.all("message"), Not(IsEmpty())) << "no robot sent an emoticon";
    expectPotsSettled(game);

    std::string text;
    for (const auto& stanza : anna.stanzas) text += stanza.source.find("http:") == text.npos ? stanza.source : "";
    return text;
}

TEST_F(PublicGame, BringsAVideoAnAdAndASurveyOnceWhenAskedAndOnlyTheVideoCounts) {
    ASSERT_EQ(fetch(game.address("/prepare?what=1&who=" + anna.id())).status, 200);
    sitDownToTheFirstQuestion({.skill = 0, .questions = 2, .kinds = {"text"}});
    const auto video = anna.last("question");
    EXPECT_EQ(video["type"].text, "video");
    EXPECT_EQ(anna.last("imagelink")["questionlink"]["video_url"].text, video["video_link"].text);
    EXPECT_EQ(fetch(video["video_link"].text).status, 200);

    EXPECT_THAT(each(anna.await("question"), "alternate_option"), SizeIs(3));
    // The answer to the advertisement is not a correct answer, and not a late answer to the video question either.
    anna.answer("");
    EXPECT_EQ(anna.await("question")["extraques_type"].text, "survey");
    EXPECT_THAT(anna.all("roundresult"), SizeIs(1));
    game.cutLine();
    anna.comeBack();
    EXPECT_EQ(anna.last("tableinfo")["question"]["extraques_type"].text, "survey");
    EXPECT_EQ(anna.last("tableinfo")["maxnumofquestions"].text, "2");

    const auto second = anna.await("question");
    EXPECT_EQ(second["questionNumber"].text, "2");
    anna.answer(second["correct_ans"].text);
    const auto results = anna.await("results");
    EXPECT_EQ(results["totalq"].text, "2");
    EXPECT_EQ(results["totalcorrect"].text, "1");
    EXPECT_EQ(results["yarvel"].text, "Y");
    expectPotsSettled(game);

    anna.forget();
    anna.join("public");
    anna.playToTheEnd(true);
    EXPECT_THAT(texts(anna.all("question"), "type"), ElementsAre("text", "text"));
}

TEST(Seed, DecidesTheWholeGame) {
    EXPECT_EQ(transcriptOfAGame(5), transcriptOfAGame(5));
    EXPECT_NE(transcriptOfAGame(5), transcriptOfAGame(6));
}

TEST_F(PublicGame, EqualsShareThePotToTheLastCoin) {
    game.shape({.robots = 0, .questions = 2});
    Guest ben(game, "ben");
    anna.join("public");
    game.advance(60);
    EXPECT_EQ(anna.account().table_state, "wait_for_players");
    ben.join("public");
    bid(anna.await("bidcategory")["category"]["name"].text, "51");

    const auto rows = each(anna.await("results")["allplayers"], "players");
    EXPECT_THAT(texts(rows, "result_type"), Each("draw"));
    EXPECT_EQ(anna.account().coins, 5000 - 151 + 126);
    EXPECT_EQ(ben.account().coins, 5000 - 100 + 125);
}

}  // namespace
