/*
 * Plays whole games in the public, party, tournament and relearning modes against a server inside
 * the test, with clients that record what is pushed to them. Waiting for a push or a state moves
 * the server's clock on, so minutes of play pass quickly and exact times can be checked. The mode
 * tests share one fixture with a server and a logged-in client, and several of them end by
 * checking that the pots were paid out. The last test sends random actions and compares the coins
 * with the ledger.
 */
#include <algorithm>
#include <list>
#include <set>

#include "practice/state/random_source.h"
#include "test_client.h"

namespace {

using namespace practice;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

// Three players that the server provides. When a test begins, pixel has a party with code 1111,
// bolt one with 2222, and sprocket has none.
const std::string pixel = "pixel@bot.quiz.example";
const std::string bolt = "bolt@bot.quiz.example";
const std::string sprocket = "sprocket@bot.quiz.example";

// The aliases below name this one fixture after each mode. GoogleTest takes the suite's name from
// the first argument of TEST_F, so the tests are grouped without further classes.
class GameModeTest : public testing::Test {
protected:
    // Waits until the table reaches the state, cuts the line and comes back. The table must still
    // be in that state, so a return may neither restart nor advance the game. Several calls in one
    // test have to follow the order of play, since the wait runs forward in time.
    Element reconnectInState(const std::string& state) {
        anna.waitForState(state);
        game.disconnect("anna");
        // Reads up to the end of the old connection, so nothing of it is left over when the client
        // returns.
        anna.connection->readToEnd();
        anna.rejoinTable();
        EXPECT_EQ(anna.lastPush("tableinfo")["tablestate"].text, state);
        return anna.lastPush("tableinfo");
    }

    GameServer game{{.unix_start_time = noon}};
    TestClient anna{game, "anna"};
};

using Party = GameModeTest;
using Invitations = GameModeTest;
using HeadToHeadList = GameModeTest;
using Robots = GameModeTest;
using Tournament = GameModeTest;
using RelearningGame = GameModeTest;

TEST_F(Party, OwnerCanRenameAndPostponeThePartyAndMakeAnotherPlayerOwner) {
    anna.join("party");
    const auto room = anna.lastPush("tableinfo");
    EXPECT_EQ(room["table_owner"].text, anna.id());
    EXPECT_EQ(room["timeout"].text, "60000");
    EXPECT_EQ(anna.account().energy, 10);
    EXPECT_EQ(errorTextOf(anna.sendTableRequest("startgame")), "A party needs two players.");

    TestClient ben(game, "ben");
    // A party admits by its code: a wrong one is refused, the one from anna's tableinfo works.
    // Starting the game stays the owner's right, so ben is refused.
    EXPECT_NE(errorTextOf(ben.join("party", "0")), "");
    ben.join("party", room["table_invite_password"].text);
    EXPECT_NE(errorTextOf(ben.sendTableRequest("startgame")), "");
    // The name contains characters that XML has to escape, and must return intact in the reply and
    // in the push to ben.
    EXPECT_EQ(
        anna.sendTableRequest("setpartyconfig", makeElement("party_name", "Owls & <co>"))["query"]["party_name"].text,
        "Owls & <co>");
    // After 10 s, 50 of the 60 s are left. The extension adds a minute, which gives the 110000 ms
    // that ben reads and a start at noon + 10 + 110 = noon + 120.
    game.advanceClock(10);
    anna.sendTableRequest("extendautogamestart", makeElement("extendtime", "5"));
    anna.sendTableRequest("leavetable");

    ben.readAll();
    EXPECT_EQ(ben.lastPush("setpartyconfig")["party_name"].text, "Owls & <co>");
    EXPECT_THAT(ben.pushes("playeradd"), SizeIs(2));
    EXPECT_EQ(ben.lastPush("extendautogamestart")["timetostart"].text, "110000");
    EXPECT_EQ(ben.lastPush("updateseat")["table_owner"].text, ben.id());

    ben.waitForPush("gameinfo");
    // Ben's wait ran the clock up to the postponed start. The single gameinfo counted below shows
    // that the original time did not start a second game.
    EXPECT_EQ(game.now(), noon + 120);
    EXPECT_EQ(errorTextOf(ben.sendTableRequest("startgame")), "The party has started already.");
    EXPECT_EQ(ben.playToTheEnd(true)["table_type"].text, "party");
    EXPECT_THAT(ben.pushes("gameinfo"), SizeIs(1));
    expectPotsPaidOut(game);

    ben.sendTableRequest("nextround", makeElement("player_state", "online"));
    const auto reopened = ben.waitForPush("tableinfo");
    EXPECT_EQ(reopened["timeout"].text, "60000");
    EXPECT_THAT(textsOf(childrenNamed(reopened, "player"), "yarvel"), ElementsAre("", "", ""));
}

TEST_F(Party, PlayerCanRejoinInEveryPhaseAfterALostConnection) {
    game.setGameplay({.max_questions_per_game = 2});
    anna.join("party");
    const auto code = anna.account().party_code;
    // Listed in the order in which a game passes through them, as the helper can wait for a later
    // state but not go back.
    for (const auto state : {"wait_for_players", "bid_on_category", "broadcast_bid", "ask_question", "handle_answers",
                             "handle_question_feedback", "results"}) {
        EXPECT_EQ(reconnectInState(state)["table_invite_password"].text, code);
    }
    expectPotsPaidOut(game);
}

TEST_F(Party, PlayerWhoJoinsDuringTheBiddingCanBid) {
    anna.join("party", "1111");
    // Ben comes in after the categories have been sent out, so he has to find them in the
    // tableinfo of his join.
    anna.waitForPush("bidcategory");
    TestClient ben(game, "ben");
    ben.join("party", "1111");
    const auto category = childrenNamed(ben.lastPush("tableinfo")["categorys"], "category").front()["name"].text;
    EXPECT_EQ(errorTextOf(ben.sendTableRequest(
                  "bid", "<bid>" + makeElement("category", category) + makeElement("amount", "50") + "</bid>")),
              "");
    EXPECT_EQ(ben.playToTheEnd(true)["bidamount"].text, "50");
    expectPotsPaidOut(game);
}

TEST_F(Party, PlayerWhoJoinsLateWatchesOrStartsWithTheHighestPenalty) {
    anna.join("party", "2222");
    const auto players = childrenNamed(anna.lastPush("tableinfo"), "player");
    // A latecomer takes part after asking to. Until then the seat is not-playing, but it already
    // shows the penalty to start with.
    EXPECT_EQ(players.back()["player_state"].text, "not-playing");
    EXPECT_EQ(players.back()["yarvel"].text, "YA");

    anna.sendTableRequest("activatepartyjoin", makeElement("activate", "false"));
    EXPECT_EQ(anna.account().state, "watching");
    anna.answer(anna.waitForPush("question")["correct_ans"].text);
    // Two results pass here and the third is read in the next line. Its claim lists three players,
    // without the watcher.
    for (int question = 1; question < 3; ++question) anna.waitForPush("roundresult");
    const auto letters = textsOf(childrenNamed(anna.waitForPush("roundresult")["claim"], "player"), "yarvel");
    EXPECT_THAT(letters, SizeIs(3));
    EXPECT_EQ(anna.account().coins, 5000);

    anna.waitForPush("question");
    EXPECT_EQ(anna.account().penalty_letters, "YA") << "a watching player gets no penalty letters";
    anna.sendTableRequest("activatepartyjoin", makeElement("activate", "true"));
    EXPECT_EQ(anna.lastPush("activatepartyjoin")["player_state"].text, "playing");
    EXPECT_EQ(anna.lastPush("updatemoney")["money"].text, "5000") << "a party costs no coins";
    anna.waitForPush("roundresult");
    // Strings compare letter by letter, with "" before "Y" before "YA", so the maximum is the
    // highest penalty among the others.
    EXPECT_EQ(anna.account().penalty_letters, std::ranges::max(letters))
        << "the question was already open when the player joined";
    EXPECT_THAT(textsOf(childrenNamed(anna.playToTheEnd(true)["allplayers"], "players"), "otherplayerid"),
                Contains(anna.id()));
    expectPotsPaidOut(game);
}

TEST_F(Party, PlayerCanLeaveAndReturnToTheSameParty) {
    anna.join("party");
    // Anna leaves 4 s into the countdown. It must not start a game during the 200 s without her,
    // and it begins again at a full 60 s on her return.
    game.advanceClock(4);
    const auto code = anna.account().party_code;
    const auto table = anna.table;
    anna.sendTableRequest("leavetable");
    game.advanceClock(200);
    anna.join("party", code);
    EXPECT_EQ(anna.table, table);
    EXPECT_EQ(anna.lastPush("tableinfo")["tablestate"].text, "wait_for_players")
        << "robots must not start the game without a player";
    EXPECT_EQ(anna.lastPush("tableinfo")["timeout"].text, "60000");

    anna.waitForPush("question");
    // Leaving during play is different: the game goes on, and whoever returns counts as a
    // latecomer and has to activate the seat again.
    anna.sendTableRequest("leavetable");
    anna.join("party", code);
    EXPECT_EQ(anna.table, table);
    EXPECT_EQ(anna.account().state, "not-playing");
    anna.sendTableRequest("activatepartyjoin", makeElement("activate", "true"));
    anna.playToTheEnd(true);
    EXPECT_EQ(anna.account().table, table);
    expectPotsPaidOut(game);
}

TEST_F(Party, PlayerWhoJoinsLateGetsNoQuestionsFromRecentGames) {
    game.setGameplay({.robot_right_answer_probability = 1, .max_questions_per_game = 20});
    std::set<std::string> asked;
    for (int played = 0; played < 3; ++played) {
        // Emptied so that the pushes read below belong to this game alone; questions left from an
        // earlier one would look like repeats.
        anna.clearStanzas();
        anna.join("party", "2222");
        anna.sendTableRequest("activatepartyjoin", makeElement("activate", "true"));
        anna.playToTheEnd(true);
        for (const auto& question : anna.pushes("question")) {
            // Some questions have the same text and different pictures.
            const auto text = question["question"].text + question["link"].text;
            EXPECT_TRUE(asked.insert(text).second) << text;
        }
        anna.sendTableRequest("leavetable");
    }
    EXPECT_GT(asked.size(), 30);
}

TEST_F(Invitations, PlayerWhoAcceptsAnInvitationFirstLeavesTheCurrentTable) {
    anna.join("public");
    anna.waitForPush("question");
    game.triggerEvent(ServerEvent::Invitation);
    anna.readAll();
    const auto invitation = anna.lastPush("invitation");
    // Someone who sits at a table can't accept. acceptInvitation below leaves the table first.
    EXPECT_NE(errorTextOf(
                  anna.sendRequest("yarvel:iq:invitereply", makeElement("accept", "yes"), invitation["table_id"].text)),
              "");

    anna.clearStanzas();
    anna.acceptInvitation(invitation);
    anna.readAll();
    EXPECT_EQ(anna.lastPush("tableinfo")["table_owner"].text, pixel);
    EXPECT_THAT(anna.receivedTopics(), ElementsAre("tableupdate", "reply", "updatemoney", "tableinfo"));
    anna.playToTheEnd(true);
    expectPotsPaidOut(game);
}

TEST_F(Invitations, RobotsAcceptWithinSecondsAndOfflinePlayersAfterTheirLogin) {
    TestClient ben(game, "ben");
    // Ben has logged in once, so the server knows him, and is offline while the invitation goes
    // out. It waits for him there until he asks for it after his next login.
    game.disconnect("ben");
    ben.connection->readToEnd();
    // Without robots to fill the seats, whoever is added has come by the invitation.
    game.setGameplay({.robot_count = 0});
    anna.join("party");
    std::string guests;
    for (const auto& id : {pixel, sprocket, ben.id()}) guests += "<user>" + makeElement("id", id) + "</user>";
    anna.sendTableRequest("invitefriend", guests);  // Pixel already has a party of its own.
    EXPECT_EQ(anna.waitForPush("invitationreply")["playerid"].text, sprocket);
    EXPECT_EQ(game.now(), noon + 2);
    EXPECT_EQ(anna.lastPush("playeradd")["playerid"].text, sprocket);

    ben.logIn();
    ben.acceptInvitation(ben.sendRequest("yarvel:iq:invitations")["query"]["invitation"]);
    anna.readAll();
    EXPECT_EQ(ben.table, anna.table);
    EXPECT_EQ(anna.lastPush("invitationreply")["playerid"].text, ben.id());
}

TEST_F(HeadToHeadList, ShowsWhichFriendsCanBeJoinedWatchedOrInvited) {
    // The reply keeps the order of the ids, so the lists below read pixel, bolt, sprocket. The
    // empty gameid is sprocket's, who has no party to join.
    const auto ids = makeElement("playerid", pixel) + makeElement("playerid", bolt) + makeElement("playerid", sprocket);
    const auto friends = childrenNamed(anna.sendRequest("yarvel:iq:get:playertableinfo", ids)["query"], "player");
    EXPECT_THAT(textsOf(friends, "gameid"), ElementsAre("1111", "2222", ""));
    EXPECT_THAT(textsOf(friends, "worststring"), ElementsAre("", "YA", ""));
    anna.join("party", "2222");
    EXPECT_EQ(anna.table, friends[1]["tableid"].text);

    TestClient ben(game, "ben");
    ben.join("public");
    ben.waitForPush("question");
    const auto where =
        anna.sendRequest("yarvel:iq:get:playertableinfo", makeElement("playerid", ben.id()))["query"]["player"];
    // Type and table id from the reply are enough to reach ben's public table. Anna just watches,
    // so she is listed last in the results and keeps her 5000 coins.
    anna.join(where["tabletype"].text, where["tableid"].text);
    anna.sendTableRequest("activatepartyjoin", makeElement("activate", "false"));
    EXPECT_EQ(anna.table, ben.table);
    ben.playToTheEnd(true);
    anna.readAll();
    EXPECT_EQ(childrenNamed(anna.lastPush("results")["allplayers"], "players").back()["otherplayerid"].text, anna.id());
    EXPECT_EQ(anna.account().coins, 5000);
    expectPotsPaidOut(game);
}

TEST_F(Robots, EachRobotSitsAtOnlyOneTable) {
    TestClient ben(game, "ben");
    TestClient cleo(game, "cleo");
    anna.join("tournament", "open");
    ben.join("party", "2222");
    cleo.join("public");
    cleo.waitForPush("gameinfo");
    // A multiset keeps repeats, so a robot at two tables would be counted twice. The tournament,
    // the party and the public table hold 9, 3 and 4 others.
    std::multiset<std::string> robots;
    for (const auto guest : {&anna, &ben, &cleo}) {
        for (const auto& robot : guest->account().other_player_ids) robots.insert(robot);
    }
    EXPECT_THAT(robots, SizeIs(9 + 3 + 4));
    for (const auto& robot : robots) EXPECT_EQ(robots.count(robot), 1) << robot;
}

TEST_F(Tournament, SendsAllQuestionsInOneListAndARankingAfterEachQuestion) {
    EXPECT_NE(errorTextOf(anna.join("tournament", "gold")), "");
    anna.join("tournament", "open");
    EXPECT_EQ(anna.lastPush("tableinfo")["playercount"].text, "10");
    EXPECT_EQ(anna.lastPush("tableinfo")["playerrank"].text, "1") << "no question has been scored yet";
    EXPECT_THAT(textsOf(childrenNamed(anna.lastPush("tableinfo"), "player"), "player_state"), ElementsAre("playing"));

    const auto list = anna.waitForPush("questionlist");
    const auto questions = childrenNamed(list, "question_list");
    ASSERT_THAT(questions, SizeIs(10));
    EXPECT_EQ(list["fresh_list"].text, "true");
    EXPECT_EQ(list["scheduled_question_time"].text, "22000");
    // Play begins 3 s after the join and a question follows every 22 s, open for 15. The tenth
    // closes 3 + 9 * 22 + 15 = 216 s after noon.
    EXPECT_EQ(toNumber(questions[9]["utc_timeout"]), noon + 3 + 9 * 22 + 15);
    EXPECT_EQ(questions[9]["timeout"].text, "15000");

    const auto results = anna.playToTheEnd(true);
    // While the connection holds, the list stands in for single question pushes. After a break
    // they do occur, as a test below shows.
    EXPECT_THAT(anna.pushes("question"), IsEmpty());
    EXPECT_THAT(anna.pushes("tourroundresult"), SizeIs(10));
    const auto standing = anna.lastPush("tourroundresult");
    EXPECT_EQ(standing["player"]["your_rank"].text, "1");
    EXPECT_EQ(standing["player"]["num_correct_answer"].text, "10");
    EXPECT_EQ(standing["mini_leaderboard"]["player_data"]["playername"].text, "Guest anna");
    EXPECT_EQ(anna.account().coins, 6000);
    EXPECT_THAT(httpGet(results["result_link"].text).body, HasSubstr("Place 1 of 10"));
}

TEST_F(Tournament, CanStartMinutesAfterThePlayerHasJoined) {
    game.setGameplay({.tournament_start_delay_seconds = 200});
    anna.join("tournament", "open");
    game.advanceClock(200);
    // After the 200 s the table is still waiting. The list comes 3 s later, the same lead as
    // without a delay.
    anna.readAll();
    EXPECT_EQ(anna.account().table_state, "wait_for_players");
    anna.waitForPush("questionlist");
    EXPECT_EQ(game.now(), noon + 203);
}

TEST_F(Tournament, CountsAnswersGivenDuringALostConnection) {
    game.setGameplay({.max_questions_per_game = 3});
    anna.join("tournament", "open");
    reconnectInState("wait_for_players");
    const auto first = anna.waitForPush("questionlist")["question_list"];
    EXPECT_EQ(reconnectInState("handle_answers")["question"]["id"].text, first["id"].text);
    reconnectInState("handle_question_feedback");
    // The first question has closed, and the answer given offline follows with the question's id.
    // It must still count: the second question is left unanswered, so the one right answer in the
    // ranking is this one.
    anna.sendTableRequest("offlineanswerslist", "<offline_data>" + makeElement("question_id", first["id"].text) +
                                                    makeElement("answer", first["correct_ans"].text) +
                                                    "</offline_data>");
    EXPECT_EQ(anna.waitForPush("question")["questionNumber"].text, "2");
    EXPECT_EQ(anna.waitForPush("tourroundresult")["player"]["num_correct_answer"].text, "1");
    reconnectInState("results");
    EXPECT_NE(anna.lastPush("results")["result_link"].text, "");
}

TEST_F(RelearningGame, RepeatsMissedQuestionsAndSendsASummaryAfterEveryThirdGame) {
    game.setGameplay({.max_questions_per_game = 2});
    anna.join("public");
    anna.playToTheEnd(false);
    const auto missed = textsOf(anna.pushes("question"), "correct_ans");
    EXPECT_EQ(anna.sendRequest("yarvel:iq:relearning")["query"]["total_wrong"].text, "2");

    game.setGameplay({});
    for (const std::string ending : {"results", "results", "relearninggameplaypopupinfo"}) {
        // Read before joining, since the list of the coming game would make it false even in the
        // first round.
        const bool first_game = anna.pushes("questionlist").empty();
        anna.join("relearning");
        const auto questions = childrenNamed(anna.waitForPush("questionlist"), "question_list");
        ASSERT_THAT(questions, SizeIs(10));
        // The two missed questions come first, and the first of them carries the earlier answer in
        // prev_ans. Once answered right, the next game begins with a question that has none.
        if (first_game) {
            EXPECT_THAT(missed, Contains(questions[0]["correct_ans"].text));
            EXPECT_THAT(missed, Contains(questions[1]["correct_ans"].text));
        }
        EXPECT_EQ(questions[0]["prev_ans"].text.empty(), !first_game);
        for (const auto& question : questions) anna.answer(question["correct_ans"].text, question["id"].text);
        anna.waitForPush(ending);
        EXPECT_EQ(anna.account().table, "");
    }
    EXPECT_EQ(anna.lastPush("results")["relearning_game_completed"].text, "true");
    EXPECT_GT(toNumber(anna.lastPush("relearninggameplaypopupinfo")["time"]), 0);
    const auto meter = anna.sendRequest("yarvel:iq:relearning")["query"];
    EXPECT_EQ(meter["total_correct"].text, "30");
    EXPECT_EQ(meter["total_correct_change"].text, "+10") << "the change since the previous request";
    EXPECT_EQ(meter["total_wrong_change"].text, "+0");
    const auto parts = textsOf(childrenNamed(meter, "category_map_data"), "category_data");
    EXPECT_THAT(parts, SizeIs(6));
    int seen = 0;
    // The number after the slash counts the questions seen, so 3/5 contributes 5.
    for (const auto& part : parts) seen += std::stoi(part.substr(part.find('/') + 1));
    EXPECT_EQ(std::to_string(seen), meter["total_seen"].text) << "the questions of all categories";
}

TEST_F(RelearningGame, ContinuesWithTheNextUnansweredQuestionAfterALostConnection) {
    anna.send("yarvel:iq:jointable", makeElement("type", "relearning"));
    reconnectInState("wait_for_players");
    anna.waitForPush("questionlist");
    // The first of ten questions is answered wrongly, the second right. After the break the client
    // must get the third and a list of the 8 that remain, not the game from its start.
    anna.answer(game.currentQuestion()->wrong_answer);
    anna.answer(game.currentQuestion()->right_answer);
    EXPECT_EQ(reconnectInState("handle_answers")["question"]["questionNumber"].text, "3");
    EXPECT_THAT(childrenNamed(anna.lastPush("questionlist"), "question_list"), SizeIs(8));
    EXPECT_EQ(anna.lastPush("questionlist")["question_list"]["questionNumber"].text, "3");

    while (game.currentQuestion()) anna.answer(game.currentQuestion()->right_answer);
    reconnectInState("handle_question_feedback");
    // One right answer before the break and eight after it make 9.
    EXPECT_EQ(anna.waitForPush("results")["totalcorrect"].text, "9");
}

// Takes one step for the guest without asking whether it is allowed at the moment. Refusals are
// ignored, as what counts is that the coins add up afterwards. About one draw in eight brings a
// disruption and returns; the others play on as far as the open question and the bids permit.
void doRandomAction(GameServer& game, TestClient& guest, const TestClient& other, RandomSource& chance) {
    const auto user = guest.id();
    const auto question = game.currentQuestion(user);
    const auto bids = guest.pushes("bidcategory");
    switch (chance.between(0, 39)) {
        case 0:
            return guest.send("yarvel:iq:jointable",
                              makeElement("type", "public") + makeElement("game_id", other.table));
        case 1:
            return guest.send("yarvel:iq:jointable",
                              makeElement("type", "party") + makeElement("game_id", other.account().party_code));
        case 2:
            return guest.send("yarvel:iq:leavetable", "", guest.table);
        case 3:
            game.disconnect(user);
            guest.connection->readToEnd();
            return guest.rejoinTable();
        case 4:
            // Up to 400 coins, so the bid of 151 below is at times more than the guest owns. The
            // ledger has to know of this change too, or the final comparison would fail.
            return game.setCoins(chance.between(0, 400), user);
    }
    if (guest.account().table.empty()) guest.join(chance.trueWithProbability(0.7) ? "public" : "party", "");
    if (question)
        guest.answer(chance.trueWithProbability(0.6) ? question->right_answer : question->wrong_answer, question->id);
    if (!bids.empty()) {
        guest.sendTableRequest("bid", "<bid>" + makeElement("category", bids.back()["category"]["name"].text) +
                                          "<amount>151</amount></bid>");
    }
    guest.sendTableRequest("startgame");
    guest.sendTableRequest("activatepartyjoin",
                           makeElement("activate", chance.trueWithProbability(0.5) ? "true" : "false"));
    guest.sendTableRequest("nextround", makeElement("player_state", "online"));
    // Besides keeping the record short, this drops old bidcategory pushes, so the guest stops
    // bidding until new ones arrive.
    if (guest.stanzas.size() > 50) guest.clearStanzas();
}

TEST(CoinLedger, MatchesTheCoinsOfAllPlayersAfterRandomActions) {
    for (const int robots : {0, 1, 3}) {
        GameServer game({.unix_start_time = noon,
                         .gameplay = {.robot_count = robots, .max_questions_per_game = 3},
                         .initial_energy = 1000});
        // A fixed seed for each number of robots lets a failing run be repeated.
        RandomSource chance(robots);
        // A list builds the clients in place and can reorder them by relinking, so none is copied
        // or moved.
        std::list<TestClient> guests;
        for (const auto name : {"anna", "ben", "cleo"}) guests.emplace_back(game, name);
        for (int step = 0; step < 400; ++step) {
            doRandomAction(game, guests.front(), guests.back(), chance);
            // Moves the one who acted to the end: anna, ben, cleo becomes ben, cleo, anna. The
            // other guest passed to the action is therefore the one who acted just before, or cleo
            // in the first step.
            guests.splice(guests.end(), guests, guests.begin());
            game.advanceClock(chance.between(0, 4));
        }
        for (auto& guest : guests) guest.sendTableRequest("leavetable");
        game.advanceClock(600);  // The robots finish their games.

        expectPotsPaidOut(game);
        for (auto& guest : guests) {
            // The login brings a fresh updatemoney, so the figure that the client is told is
            // compared with the ledger, not just the server's own account.
            guest.logIn();
            EXPECT_GE(guest.account().coins, 0);
            EXPECT_EQ(toNumber(guest.lastPush("updatemoney")["money"]), computeLedgerBalance(game, guest.id()));
        }
    }
}

}  // namespace
