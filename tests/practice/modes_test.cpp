#include <algorithm>
#include <list>
#include <set>

#include "guest.h"
#include "practice/house/chance.h"

namespace {

using namespace practice;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

const std::string pixel = "pixel@bot.quiz.example";
const std::string bolt = "bolt@bot.quiz.example";
const std::string sprocket = "sprocket@bot.quiz.example";

class Modes : public testing::Test {
protected:
    Element cutAndComeBackIn(const std::string& state) {
        anna.awaitState(state);
        game.cutLine("anna");
        anna.line->hearAll();
        anna.comeBack();
        EXPECT_EQ(anna.last("tableinfo")["tablestate"].text, state);
        return anna.last("tableinfo");
    }
    void accept(Guest& guest, const Element& invitation) {
        guest.send("yarvel:iq:invitereply",
                   field("accept", "yes") + field("invitedfrom", invitation["sender"].text) +
                       field("table_invite_password", invitation["table_invite_password"].text),
                   invitation["table_id"].text);
    }

    Game game{{.start_time = noon}};
    Guest anna{game, "anna"};
};

using Party = Modes;
using Challenge = Modes;
using Tournament = Modes;
using Relearning = Modes;

TEST_F(Party, ItsOwnerNamesItPutsItOffAndHandsItOn) {
    anna.join("party");
    const auto room = anna.last("tableinfo");
    EXPECT_EQ(room["table_owner"].text, anna.id());
    EXPECT_EQ(room["timeout"].text, "60000");
    EXPECT_EQ(anna.account().energy, 10);
    EXPECT_EQ(refusalOf(anna.tell("startgame")), "A party needs two players.");

    Guest ben(game, "ben");
    EXPECT_NE(refusalOf(ben.join("party", "0")), "");
    ben.join("party", room["table_invite_password"].text);
    EXPECT_NE(refusalOf(ben.tell("startgame")), "");
    EXPECT_EQ(anna.tell("setpartyconfig", field("party_name", "Owls & <co>"))["query"]["party_name"].text,
              "Owls & <co>");
    game.advance(10);
    anna.tell("extendautogamestart", field("extendtime", "5"));
    anna.tell("leavetable");

    ben.listen();
    EXPECT_EQ(ben.last("setpartyconfig")["party_name"].text, "Owls & <co>");
    EXPECT_THAT(ben.all("playeradd"), SizeIs(2));
    EXPECT_EQ(ben.last("extendautogamestart")["timetostart"].text, "110000");
    EXPECT_EQ(ben.last("updateseat")["table_owner"].text, ben.id());

    ben.await("gameinfo");
    EXPECT_EQ(game.now(), noon + 120);
    EXPECT_EQ(refusalOf(ben.tell("startgame")), "");
    EXPECT_EQ(ben.playToTheEnd(true)["table_type"].text, "party");
    EXPECT_THAT(ben.all("gameinfo"), SizeIs(1));
    expectPotsSettled(game);

    ben.tell("nextround", field("player_state", "online"));
    const auto reopened = ben.await("tableinfo");
    EXPECT_EQ(reopened["timeout"].text, "60000");
    EXPECT_THAT(texts(each(reopened, "player"), "yarvel"), ElementsAre("", "", ""));
}

TEST_F(Party, ComesBackAfterACutLineInEachState) {
    game.shape({.questions = 2});
    anna.join("party");
    const auto code = anna.account().party_code;
    for (const auto state : {"wait_for_players", "bid_on_category", "broadcast_bid", "ask_question", "handle_answers",
                             "handle_question_feedback", "results"}) {
        EXPECT_EQ(cutAndComeBackIn(state)["table_invite_password"].text, code);
    }
    expectPotsSettled(game);
}

TEST_F(Party, WhoComesDuringTheBiddingBidsLikeTheOthers) {
    anna.join("party", "1111");
    anna.await("bidcategory");
    Guest ben(game, "ben");
    ben.join("party", "1111");
    const auto category = each(ben.last("tableinfo")["categorys"], "category").front()["name"].text;
    EXPECT_EQ(refusalOf(ben.tell("bid", "<bid>" + field("category", category) + field("amount", "50") + "</bid>")), "");
    EXPECT_EQ(ben.playToTheEnd(true)["bidamount"].text, "50");
    expectPotsSettled(game);
}

TEST_F(Party, ALatecomerWatchesOrStartsWithTheWorstLetters) {
    anna.join("party", "2222");
    const auto players = each(anna.last("tableinfo"), "player");
    EXPECT_EQ(players.back()["player_state"].text, "not-playing");
    EXPECT_EQ(players.back()["yarvel"].text, "YA");

    anna.tell("activatepartyjoin", field("activate", "false"));
    EXPECT_EQ(anna.last("activatepartyjoin")["activate"].text, "false");
    EXPECT_EQ(anna.last("activatepartyjoin")["player_state"].text, "watching");
    anna.answer(anna.await("question")["correct_ans"].text);
    for (int question = 1; question < 3; ++question) anna.await("roundresult");
    const auto letters = texts(each(anna.await("roundresult")["claim"], "player"), "yarvel");
    EXPECT_THAT(letters, SizeIs(3));
    EXPECT_EQ(anna.account().coins, 5000);

    anna.await("question");
    anna.tell("activatepartyjoin", field("activate", "false"));
    EXPECT_EQ(anna.last("activatepartyjoin")["worststring"].text, "YA") << "who only watches earns no letters";
    anna.tell("activatepartyjoin", field("activate", "true"));
    EXPECT_EQ(anna.last("activatepartyjoin")["player_state"].text, "playing");
    EXPECT_EQ(anna.last("updatemoney")["money"].text, "5000") << "parties are free";
    anna.await("roundresult");
    EXPECT_EQ(anna.account().letters, std::ranges::max(letters)) << "the open question was not hers to answer";
    EXPECT_THAT(texts(each(anna.playToTheEnd(true)["allplayers"], "players"), "otherplayerid"), Contains(anna.id()));
    expectPotsSettled(game);
}

TEST_F(Party, TheOthersStayForWhoComesBack) {
    anna.join("party");
    game.advance(4);
    const auto code = anna.account().party_code;
    const auto table = anna.table;
    anna.tell("leavetable");
    game.advance(200);
    anna.join("party", code);
    EXPECT_EQ(anna.table, table);
    EXPECT_EQ(anna.last("tableinfo")["tablestate"].text, "wait_for_players") << "robots do not begin by themselves";
    EXPECT_EQ(anna.last("tableinfo")["timeout"].text, "60000");

    anna.await("question");
    anna.tell("leavetable");
    anna.join("party", code);
    EXPECT_EQ(anna.table, table);
    EXPECT_EQ(anna.account().state, "not-playing");
    anna.tell("activatepartyjoin", field("activate", "true"));
    anna.playToTheEnd(true);
    EXPECT_EQ(anna.account().table, table);
    expectPotsSettled(game);
}

TEST_F(Party, OneThatHasBegunBringsNoQuestionAgainThatALatecomerHadLately) {
    game.shape({.skill = 1, .questions = 20});
    std::set<std::string> asked;
    for (int played = 0; played < 3; ++played) {
        anna.forget();
        anna.join("party", "2222");
        anna.tell("activatepartyjoin", field("activate", "true"));
        anna.playToTheEnd(true);
        for (const auto& question : anna.all("question")) {
            // Some questions have the same text and different pictures.
            const auto text = question["question"].text + question["link"].text;
            EXPECT_TRUE(asked.insert(text).second) << text;
        }
        anna.tell("leavetable");
    }
    EXPECT_GT(asked.size(), 30);
}

TEST_F(Challenge, WhoAcceptsFromAnotherTableIsSentAwayFirst) {
    anna.join("public");
    anna.await("question");
    game.send(Surprise::Invitation);
    anna.listen();
    const auto invitation = anna.last("invitation");
    EXPECT_NE(refusalOf(anna.ask("yarvel:iq:invitereply", field("accept", "yes"), invitation["table_id"].text)), "");

    anna.forget();
    accept(anna, invitation);
    game.advance(1);
    anna.listen();
    EXPECT_THAT(anna.order(), ElementsAre("tableupdate"));
    EXPECT_EQ(anna.await("tableinfo")["table_owner"].text, pixel);
    EXPECT_THAT(anna.order(), ElementsAre("tableupdate", "reply", "updatemoney", "tableinfo"));
    anna.playToTheEnd(true);
    expectPotsSettled(game);
}

TEST_F(Challenge, RobotsAcceptAndPeopleAreAskedWhenTheyAreBack) {
    Guest ben(game, "ben");
    game.cutLine("ben");
    ben.line->hearAll();
    game.shape({.robots = 0});
    anna.join("party");
    std::string guests;
    for (const auto& id : {pixel, sprocket, ben.id()}) guests += "<user>" + field("id", id) + "</user>";
    anna.tell("invitefriend", guests);  // Pixel already has a party of its own.
    EXPECT_EQ(anna.await("invitationreply")["playerid"].text, sprocket);
    EXPECT_EQ(game.now(), noon + 2);
    EXPECT_EQ(anna.last("playeradd")["playerid"].text, sprocket);

    ben.logIn();
    accept(ben, ben.ask("yarvel:iq:invitations")["query"]["invitation"]);
    anna.listen();
    EXPECT_EQ(ben.table, anna.table);
    EXPECT_EQ(anna.last("invitationreply")["playerid"].text, ben.id());
}

TEST_F(Challenge, HeadToHeadShowsAFriendToJoinOneToWatchAndOneToInvite) {
    const auto ids = field("playerid", pixel) + field("playerid", bolt) + field("playerid", sprocket);
    const auto friends = each(anna.ask("yarvel:iq:get:playertableinfo", ids)["query"], "player");
    EXPECT_THAT(texts(friends, "gameid"), ElementsAre("1111", "2222", ""));
    EXPECT_THAT(texts(friends, "worststring"), ElementsAre("", "YA", ""));
    anna.join("party", "2222");
    EXPECT_EQ(anna.table, friends[1]["tableid"].text);

    Guest ben(game, "ben");
    ben.join("public");
    ben.await("question");
    const auto where = anna.ask("yarvel:iq:get:playertableinfo", field("playerid", ben.id()))["query"]["player"];
    anna.join(where["tabletype"].text, where["tableid"].text);
    anna.tell("activatepartyjoin", field("activate", "false"));
    EXPECT_EQ(anna.table, ben.table);
    ben.playToTheEnd(true);
    anna.listen();
    EXPECT_EQ(each(anna.last("results")["allplayers"], "players").back()["otherplayerid"].text, anna.id());
    EXPECT_EQ(anna.account().coins, 5000);
    expectPotsSettled(game);
}

TEST_F(Modes, EachRobotSitsAtOneTable) {
    Guest ben(game, "ben");
    Guest cleo(game, "cleo");
    anna.join("tournament", "open");
    ben.join("party", "2222");
    cleo.join("public");
    cleo.await("gameinfo");
    std::multiset<std::string> robots;
    for (const auto guest : {&anna, &ben, &cleo}) {
        for (const auto& robot : guest->account().others) robots.insert(robot);
    }
    EXPECT_THAT(robots, SizeIs(9 + 3 + 4));
    for (const auto& robot : robots) EXPECT_EQ(robots.count(robot), 1) << robot;
}

TEST_F(Tournament, IsOneListWithAStandingAfterEachQuestionAndAPrize) {
    EXPECT_NE(refusalOf(anna.join("tournament", "gold")), "");
    anna.join("tournament", "open");
    EXPECT_EQ(anna.last("tableinfo")["playercount"].text, "10");
    EXPECT_THAT(texts(each(anna.last("tableinfo"), "player"), "player_state"), ElementsAre("playing"));

    const auto list = anna.await("questionlist");
    const auto questions = each(list, "question_list");
    ASSERT_THAT(questions, SizeIs(10));
    EXPECT_EQ(list["fresh_list"].text, "true");
    EXPECT_EQ(list["scheduled_question_time"].text, "22000");
    EXPECT_EQ(number(questions[9]["utc_timeout"]), noon + 3 + 9 * 22 + 15);
    EXPECT_EQ(questions[9]["timeout"].text, "15000");

    const auto results = anna.playToTheEnd(true);
    EXPECT_THAT(anna.all("question"), IsEmpty());
    EXPECT_THAT(anna.all("tourroundresult"), SizeIs(10));
    const auto standing = anna.last("tourroundresult");
    EXPECT_EQ(standing["player"]["your_rank"].text, "1");
    EXPECT_EQ(standing["player"]["num_correct_answer"].text, "10");
    EXPECT_EQ(standing["mini_leaderboard"]["player_data"]["playername"].text, "Guest anna");
    EXPECT_EQ(anna.account().coins, 6000);
    EXPECT_THAT(fetch(results["result_link"].text).body, HasSubstr("Place 1 of 10"));
}

TEST_F(Tournament, MayBeWaitedForForMinutes) {
    game.shape({.tournament_wait = 200});
    anna.join("tournament", "open");
    game.advance(200);
    anna.listen();
    EXPECT_EQ(anna.account().table_state, "wait_for_players");
    anna.await("questionlist");
    EXPECT_EQ(game.now(), noon + 203);
}

TEST_F(Tournament, GoesOnWithSinglesAfterACutLineAndCountsLateAnswers) {
    game.shape({.questions = 3});
    anna.join("tournament", "open");
    cutAndComeBackIn("wait_for_players");
    const auto first = anna.await("questionlist")["question_list"];
    EXPECT_EQ(cutAndComeBackIn("handle_answers")["question"]["id"].text, first["id"].text);
    cutAndComeBackIn("handle_question_feedback");
    anna.tell("offlineanswerslist", "<offline_data>" + field("question_id", first["id"].text) +
                                        field("answer", first["correct_ans"].text) + "</offline_data>");
    EXPECT_EQ(anna.await("question")["questionNumber"].text, "2");
    EXPECT_EQ(anna.await("tourroundresult")["player"]["num_correct_answer"].text, "1");
    cutAndComeBackIn("results");
    EXPECT_NE(anna.last("results")["result_link"].text, "");
}

TEST_F(Relearning, AsksWhatWasMissedAndEveryThirdGameEndsWithASummary) {
    game.shape({.questions = 2});
    anna.join("public");
    anna.playToTheEnd(false);
    const auto missed = texts(anna.all("question"), "correct_ans");
    EXPECT_EQ(anna.ask("yarvel:iq:relearning")["query"]["total_wrong"].text, "2");

    game.shape({});
    for (const std::string ending : {"results", "results", "relearninggameplaypopupinfo"}) {
        const bool first_game = anna.all("questionlist").empty();
        anna.send("yarvel:iq:jointable", field("type", "relearning"));
        EXPECT_EQ(anna.account().table, "");
        const auto questions = each(anna.await("questionlist"), "question_list");
        ASSERT_THAT(questions, SizeIs(10));
        if (first_game) {
            EXPECT_THAT(missed, Contains(questions[0]["correct_ans"].text));
            EXPECT_THAT(missed, Contains(questions[1]["correct_ans"].text));
        }
        EXPECT_EQ(questions[0]["prev_ans"].text.empty(), !first_game);
        for (const auto& question : questions) anna.answer(question["correct_ans"].text, question["id"].text);
        anna.await(ending);
        EXPECT_EQ(anna.account().table, "");
    }
    EXPECT_EQ(anna.last("results")["relearning_game_completed"].text, "true");
    EXPECT_GT(number(anna.last("relearninggameplaypopupinfo")["time"]), 0);
    const auto meter = anna.ask("yarvel:iq:relearning")["query"];
    EXPECT_EQ(meter["total_correct"].text, "30");
    EXPECT_EQ(meter["total_correct_change"].text, "+10") << "what the last game has added";
    EXPECT_EQ(meter["total_wrong_change"].text, "+0");
    const auto parts = texts(each(meter, "category_map_data"), "category_data");
    EXPECT_THAT(parts, SizeIs(6));
    int seen = 0;
    for (const auto& part : parts) seen += std::stoi(part.substr(part.find('/') + 1));
    EXPECT_EQ(std::to_string(seen), meter["total_seen"].text) << "whatever was played";
}

TEST_F(Relearning, AfterACutLineTheListBeginsWithTheOpenQuestion) {
    anna.send("yarvel:iq:jointable", field("type", "relearning"));
    cutAndComeBackIn("wait_for_players");
    anna.await("questionlist");
    anna.answer(game.question()->wrong);
    anna.answer(game.question()->right);
    EXPECT_EQ(cutAndComeBackIn("handle_answers")["question"]["questionNumber"].text, "3");
    EXPECT_THAT(each(anna.last("questionlist"), "question_list"), SizeIs(8));
    EXPECT_EQ(anna.last("questionlist")["question_list"]["questionNumber"].text, "3");

    while (game.question()) anna.answer(game.question()->right);
    cutAndComeBackIn("handle_question_feedback");
    EXPECT_EQ(anna.await("results")["totalcorrect"].text, "9");
}

void doAnything(Game& game, Guest& guest, const Guest& other, Chance& chance) {
    const auto user = guest.id();
    const auto question = game.question(user);
    const auto bids = guest.all("bidcategory");
    switch (chance.between(0, 39)) {
        case 0:
            return guest.send("yarvel:iq:jointable", field("type", "public") + field("game_id", other.table));
        case 1:
            return guest.send("yarvel:iq:jointable",
                              field("type", "party") + field("game_id", other.account().party_code));
        case 2:
            return guest.send("yarvel:iq:leavetable", "", guest.table);
        case 3:
            game.cutLine(user);
            guest.line->hearAll();
            return guest.comeBack();
        case 4:
            return game.setCoins(chance.between(0, 400), user);
    }
    if (guest.account().table.empty()) guest.join(chance.happens(0.7) ? "public" : "party", "");
    if (question) guest.answer(chance.happens(0.6) ? question->right : question->wrong, question->id);
    if (!bids.empty()) {
        guest.tell("bid",
                   "<bid>" + field("category", bids.back()["category"]["name"].text) + "<amount>151</amount></bid>");
    }
    guest.tell("startgame");
    guest.tell("activatepartyjoin", field("activate", chance.happens(0.5) ? "true" : "false"));
    guest.tell("nextround", field("player_state", "online"));
    if (guest.stanzas.size() > 50) guest.forget();
}

TEST(RestlessPeople, NeitherMakeNorLoseACoin) {
    for (const int robots : {0, 1, 3}) {
        Game game({.start_time = noon, .shape = {.robots = robots, .questions = 3}, .energy = 1000});
        Chance chance(robots);
        std::list<Guest> guests;
        for (const auto name : {"anna", "ben", "cleo"}) guests.emplace_back(game, name);
        for (int step = 0; step < 400; ++step) {
            doAnything(game, guests.front(), guests.back(), chance);
            guests.splice(guests.end(), guests, guests.begin());
            game.advance(chance.between(0, 4));
        }
        for (auto& guest : guests) guest.tell("leavetable");
        game.advance(600);  // The robots finish their games.

        expectPotsSettled(game);
        for (auto& guest : guests) {
            guest.logIn();
            EXPECT_GE(guest.account().coins, 0);
            EXPECT_EQ(number(guest.last("updatemoney")["money"]), balanceByLedger(game, guest.id()));
        }
    }
}

}  // namespace
