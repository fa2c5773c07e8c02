/*
 * Checks the options of `ServerVariant`, mostly one per test, by watching what a scripted client
 * receives. A test first calls `start`, which builds the server with its variant and then logs in
 * the client "anna"; the question lists have a derived fixture that does this in its constructor.
 * From there the client sends requests and moves the server's clock, and the expectations compare
 * its received stanzas with the server's own view in `account()`, `ledger()` and `sentPushes()`.
 * Only the token test works without the fixture's server and client.
 */
#include "practice/server.h"
#include "practice/state/account.h"
#include "practice/text.h"
#include "test_client.h"

namespace {

using namespace practice;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

class ServerVariants : public testing::Test {
protected:
    // Must run before anything uses `game` or `anna`. The server comes first because the
    // constructor of `TestClient` already logs in to it.
    void start(const ServerVariant& variant) {
        game = std::make_unique<GameServer>(GameOptions{
            .unix_start_time = noon,
            .gameplay = {.robot_right_answer_probability = 1, .max_questions_per_game = 3},
            .variant = variant,
        });
        anna = std::make_unique<TestClient>(*game, "anna");
    }
    // Leaves the client in the results state with a request for the next round sent. Clearing the
    // stanzas afterwards means that later calls of `pushes` and `lastPush` see nothing of the
    // finished game.
    void playAndStay() {
        anna->playToTheEnd(true);
        anna->sendTableRequest("nextround", makeElement("player_state", "online"));
        anna->clearStanzas();
    }
    std::string activeTable(TestClient& client) {
        return client.sendRequest("game:iq:activetable")["query"]["table"].text;
    }

    // `anna` keeps a reference to the server, so `game` is declared first and destroyed last.
    std::unique_ptr<GameServer> game;
    std::unique_ptr<TestClient> anna;
};

TEST_F(ServerVariants, RepliesFollowThePushesOfTheirRequest) {
    start({.replies_after_pushes = true});
    // Drops the reply to the time request of the login, which would otherwise be listed as an
    // extra "reply".
    anna->clearStanzas();
    anna->join("public");
    EXPECT_THAT(anna->receivedTopics(), ElementsAre("updatemoney", "tableinfo", "reply"));
}

TEST_F(ServerVariants, SeatRepliesDoNotNameTheTable) {
    start({.hides_table_in_seat_replies = true});
    EXPECT_EQ(anna->join("public").attribute("from"), "game.quiz.example");
    // The client still learns its table, because it takes the address from the `tableinfo` push
    // and not from the reply.
    EXPECT_EQ(anna->account().table, anna->table);
}

TEST_F(ServerVariants, PlayersReturnOnlyToRunningGames) {
    start({.returns_only_to_running_games = true});
    anna->join("public");
    EXPECT_EQ(activeTable(*anna), "");
    EXPECT_EQ(anna->account().table, anna->table) << "the question does not change the seat";
    // The game has not begun, so this login gives up the seat. The same login after the first
    // question keeps it.
    anna->logIn();
    EXPECT_EQ(anna->account().table, "");

    anna->join("public");
    anna->waitForPush("question");
    anna->logIn();
    // `logIn` does not reset `anna->table`, so it still holds the address from before the new
    // login.
    EXPECT_EQ(activeTable(*anna), anna->table);
    EXPECT_EQ(anna->account().table, anna->table);

    playAndStay();
    EXPECT_EQ(activeTable(*anna), "");
    const auto result_time = game->now();
    anna->waitForPush("tableinfo");
    EXPECT_GT(game->now(), result_time + 15 + 10);
}

TEST_F(ServerVariants, MessagesOmitFieldsWithoutAValue) {
    start({.omits_empty_elements = true});
    anna->clearStanzas();
    anna->join("party");
    const auto table = anna->lastPush("tableinfo");
    EXPECT_THAT(childrenNamed(table, "party_name"), IsEmpty());
    EXPECT_THAT(childrenNamed(table["player"], "yarvel"), IsEmpty());
    EXPECT_EQ(table["player"]["playerid"].text, anna->id());
    EXPECT_THAT(anna->pushes("updatemoney"), SizeIs(1));
    EXPECT_THAT(childrenNamed(game->sentPushes("contacts").front(), "end"), SizeIs(1))
        << "this marker is never left out";

    // Accepting moves the player to another table while she still sits at the party table, which
    // is what makes the old table send its `kill` update.
    game->triggerEvent(ServerEvent::Invitation);
    anna->acceptInvitation(anna->waitForPush("invitation"));
    EXPECT_THAT(childrenNamed(anna->lastPush("tableupdate"), "kill"), SizeIs(1)) << "the old table removes the player";
}

TEST_F(ServerVariants, NextGameIsAtANewTable) {
    start({.changes_table_after_game = true});
    anna->join("public");
    playAndStay();
    // A copy is needed because reading the next `tableinfo` overwrites `anna->table`.
    const auto old_table = anna->table;
    EXPECT_EQ(anna->waitForPush("tableinfo")["tablestate"].text, "wait_for_players");
    EXPECT_NE(anna->table, old_table);
    EXPECT_EQ(anna->account().table, anna->table);
    EXPECT_EQ(anna->sendTableRequest("nextround").attribute("type"), "result");
    EXPECT_EQ(anna->sendRequest("yarvel:iq:nextround", "", old_table).attribute("type"), "error");

    // A second game shows that the new table collects tickets and pays a prize of its own.
    anna->playToTheEnd(true);
    EXPECT_EQ(game->ledger().back().reason, "prize");
    expectPotsPaidOut(*game);
}

TEST_F(ServerVariants, GoogleTokensExpireAfterSomeLogins) {
    GameServer server({.variant = {.expires_google_tokens = true}});
    // Returns how many logins succeed before the first refusal, 9 at most. Each login uses a new
    // connection, and closing the stream lets `readToEnd` finish.
    const auto countLogins = [&](const std::string& token, const std::string& domain) {
        for (int count = 0; count < 9; ++count) {
            RawClient client(server.server().port());
            client.sendLogin(encodeBase64('\0' + std::string("anna") + '\0' + token), domain);
            client.sendText("</stream:stream>");
            if (client.readToEnd().find("</success>") == std::string::npos) return count;
        }
        return 9;
    };
    for (const char* token : {"old token", "new token"}) {
        EXPECT_THAT(countLogins(token, google_domain), testing::AllOf(testing::Ge(1), testing::Le(3)));
        // Once refused, a token stays refused, while the next token in the loop starts with a
        // fresh allowance.
        EXPECT_EQ(countLogins(token, google_domain), 0);
    }
    EXPECT_EQ(countLogins("password", guest_domain), 9);
}

class QuestionLists : public ServerVariants {
protected:
    QuestionLists() {
        start({.sends_question_lists = true});
        anna->join("public");
    }
    // Returns the number and the kind of each question in the list, and how the client handles the list.
    static std::string describe(const Element& list) {
        std::string text = list["fresh_list"].text == "true" ? "fresh:" : "further:";
        for (const auto& question : childrenNamed(list, "question_list")) {
            const auto extra = question["extraques_type"].text;
            // An ordinary question has the type "false" and is shown by its number, and others by
            // their type, so question 3 followed by a survey gives "further: 3 survey".
            text += " " + (extra == "false" ? question["questionNumber"].text : extra);
        }
        return text;
    }
};

TEST_F(QuestionLists, ArriveBeforeTheirQuestionsAreDue) {
    const auto first = anna->waitForPush("questionlist");
    EXPECT_EQ(describe(first), "fresh: 1 2");
    EXPECT_EQ(first["scheduled_question_time"].text, "23000");
    const auto start = static_cast<int>(game->now());
    // The first question times out 17 seconds after the list arrives. The second is due after 23
    // seconds and has 15 more, so it times out after 38.
    EXPECT_THAT(textsOf(childrenNamed(first, "question_list"), "utc_timeout"),
                ElementsAre(std::to_string(start + 17), std::to_string(start + 23 + 15)));

    EXPECT_EQ(anna->waitForPush("roundresult")["survey_next"].text, "false");
    EXPECT_EQ(describe(anna->waitForPush("questionlist")), "further: 3 survey");
    EXPECT_GT(game->now(), start + 23) << "a client would ask these questions before the second one";
    // The second list has to arrive before another 23 seconds have passed, that is within 46
    // seconds of the first.
    EXPECT_LT(game->now(), start + 23 + 23);
    EXPECT_EQ(anna->waitForPush("roundresult")["survey_next"].text, "true");
    anna->waitForPush("results");
    EXPECT_THAT(anna->pushes("questionlist"), SizeIs(2));
    EXPECT_THAT(anna->pushes("question"), IsEmpty());
}

TEST_F(QuestionLists, BeginWithTheNextQuestionForClientsWithoutAList) {
    anna->waitForPush("questionlist");
    TestClient ben(*game, "ben");
    ben.join("public", anna->table);
    // The new login clears the stanzas, so the list found below was sent after it. Question 1 is
    // still running then, and the list leaves it out.
    anna->rejoinTable();
    EXPECT_EQ(anna->lastPush("tableinfo")["question"]["questionNumber"].text, "1");

    EXPECT_EQ(describe(anna->waitForPush("questionlist")), "fresh: 2 3");
    // `waitForPush` reads only anna's connection, so ben has to fetch his own stanzas.
    ben.readAll();
    EXPECT_EQ(describe(ben.lastPush("questionlist")), "fresh: 2 3");
    EXPECT_EQ(game->currentQuestion("anna")->number, 2);
}

}  // namespace
