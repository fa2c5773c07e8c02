/*
 * Runs six push listeners on one login and plays through part of a game: joining a table, the
 * table information, a question list, a question, the player's answer, and the results. Each push
 * goes to the shared stream and must reach the callback of the one listener that is waited for.
 * Values from earlier records, such as the table address and the question id, are used to check or
 * build later messages, so the steps depend on their order.
 */
#include "message_test.h"
#include "protocol/game/question_pushes.h"
#include "protocol/game/question_requests.h"
#include "protocol/game/result_pushes.h"
#include "protocol/game/table_pushes.h"
#include "protocol/game/table_requests.h"

namespace {

// All listeners of a login receive the same stream. Each of them handles only its own type of push.
class GamePushListeners : public MessageTest {
protected:
    // The last push that a listener has received.
    template <class T>
    using LastPush = std::shared_ptr<std::unique_ptr<T>>;

    // Returns a holder that the callback shares. The callback captures the shared pointer by
    // value, so the holder outlives this function and stays valid for as long as the listener
    // keeps its callback.
    template <class T>
    LastPush<T> startListener(buzz::XmppListenerTask<T>* listener) {
        const auto latest = std::make_shared<std::unique_ptr<T>>();
        listener->callback = [latest](std::unique_ptr<T> push) { *latest = std::move(push); };
        listener->Start();
        return latest;
    }

    // Sends a push from the table, and returns the record that the listener has made from it.
    template <class T>
    const T& pushFromTable(const LastPush<T>& listener, std::string_view payload) {
        // Empties the holder first. Otherwise the wait below would end at once with the record of
        // an earlier push. It also means that a second push to the same listener invalidates the
        // reference returned for the first.
        listener->reset();
        server.expectAcknowledgement(server.push(payload, "12@game.quiz.test/table"));
        // Throws because the next line would dereference a null pointer. The ASSERT macros return
        // without a value, so they can't be used in a function that returns a reference.
        if (!world.waitUntil([&] { return *listener != nullptr; }))
            throw std::runtime_error("the listener has not handled the push");
        return **listener;
    }
};

TEST_F(GamePushListeners, HandleOnlyTheirOwnTypeOfPush) {
    const auto tables = startListener(new game_tasks::TableInformationListenerTask);
    const auto lists = startListener(new game_tasks::QuestionListListenerTask);
    const auto questions = startListener(new game_tasks::QuestionListenerTask);
    const auto answers = startListener(new game_tasks::AnswerListenerTask);
    const auto rounds = startListener(new game_tasks::RoundResultListenerTask);
    const auto results = startListener(new game_tasks::GameResultsListenerTask);

    auto* join = new game_tasks::JoinPublicGameTask;
    join->JoinPublicGame(buzz::Jid("game.quiz.test"), "", "public");
    // The payload holds no table address, so the record can only take it from the sender of the
    // reply.
    const std::string table =
        *sendRequest(join).replyWithResult("<query xmlns='yarvel:iq:jointable'/>", "12@game.quiz.test/table");

    const YarvelTableInfoStruct& info =
        pushFromTable(tables,
                      "<query xmlns='yarvel:iq:tableinfo'><tablestate>start_game</tablestate>"
                      "<player><playerid>anna@quiz.test</playerid></player>"
                      "<player><playerid>ben@quiz.test</playerid></player></query>");
    EXPECT_EQ(info.tableJid, table);
    EXPECT_EQ(info.players.size(), 2);

    const YarvelQuestionListStruct& list =
        pushFromTable(lists,
                      "<query xmlns='yarvel:iq:questionlist'><question_list><id>q1</id></question_list>"
                      "<question_list><id>q2</id></question_list></query>");
    ASSERT_EQ(list.questions.size(), 2);
    EXPECT_EQ(list.questions[0].sender, table);

    const YarvelQuestion& question =
        pushFromTable(questions,
                      "<query xmlns='yarvel:iq:question'><id>q1</id><question>2 + 2?</question>"
                      "<option><text>3</text></option><option><text>4</text></option></query>");
    EXPECT_EQ(question.id, list.questions[0].id);
    ASSERT_EQ(question.options.size(), 2);

    // Builds the answer from the received question alone: options[1].text is "4" and the id is
    // "q1", which gives the query expected below.
    auto* answer = new game_tasks::YarvelSelectAnswerTask;
    answer->selectAnswer(buzz::Jid(question.sender), question.options[1].text, question.id);
    auto answered = sendRequest(answer);
    EXPECT_EQ(answered.query, "<query xmlns=\"yarvel:iq:answer\"><answer>4</answer><id>q1</id></query>");
    EXPECT_EQ(*answered.replyWithResult("<query xmlns='yarvel:iq:answer'><answer>4</answer></query>", table), "4");

    const YarvelAnswer& processed =
        pushFromTable(answers,
                      "<query xmlns='yarvel:iq:processanswer'><answer><player>"
                      "<playerid>anna@quiz.test</playerid><correct>true</correct></player></answer>"
                      "</query>");
    EXPECT_EQ(joinFields(processed.sender, processed.player.id, processed.correct), table + " anna@quiz.test true");

    const YarvelRoundResultStruct& round =
        pushFromTable(rounds,
                      "<query xmlns='yarvel:iq:broadcast:roundresult'><questionid>q1"
                      "</questionid><correctans>4</correctans><claim><player>"
                      "<playerid>anna@quiz.test</playerid><roundwinner>true</roundwinner>"
                      "</player></claim></query>");
    // Still readable although three pushes came later, because each listener has its own holder
    // and gets a single push in this test.
    EXPECT_EQ(round.questionId, question.id);
    EXPECT_TRUE(round.players.at(0).isRoundWinner);

    const YarvelGameResult& game = pushFromTable(results,
                                                 "<query xmlns='yarvel:iq:broadcast:results'><amountwon>100</amountwon>"
                                                 "<yourposition>1</yourposition></query>");
    EXPECT_EQ(joinFields(game.sender, game.amountWon, game.yourPosition), table + " 100 1");
}

}  // namespace
