/*
 * Plays one game at a table from the client's side: join, hear the questions, answer one, hear the
 * results. The listeners are started before the join request, and then tell sends one push at a
 * time and waits for its record. Records stay in holders owned jointly by the test and the
 * callbacks, so later steps can compare themselves with earlier records. The table address from
 * the join reply and the question id q1 link the steps together.
 */
#include "message_test.h"
#include "protocol/game/question_pushes.h"
#include "protocol/game/question_requests.h"
#include "protocol/game/result_pushes.h"
#include "protocol/game/table_pushes.h"
#include "protocol/game/table_requests.h"

namespace {

// All listeners of a login receive the same stream. Each of them handles only its own type of push.
class Conversation : public MessageTest {
protected:
    // The last push that a listener has received.
    template <class T>
    using Latest = std::shared_ptr<std::unique_ptr<T>>;

    // The listener must come from new and must not have been started yet, because its callback is
    // set here first. The test keeps only the returned holder and does not delete the listener.
    template <class T>
    Latest<T> listen(buzz::XmppListenerTask<T>* listener) {
        // The holder is shared with the callback, so it remains valid for whichever of the two
        // lives longer.
        const auto latest = std::make_shared<std::unique_ptr<T>>();
        listener->callback = [latest](std::unique_ptr<T> push) { *latest = std::move(push); };
        listener->Start();
        return latest;
    }

    // Sends a push from the table, and returns the record that the listener has made from it.
    template <class T>
    const T& tell(const Latest<T>& listener, std::string_view payload) {
        // Drops the previous record, so that the wait below can end only with a new one.
        // References from an earlier tell with the same listener become invalid here.
        listener->reset();
        // The payload carries no sender. Records that name one must take it from this address.
        server.expectAcknowledgement(server.push(payload, "12@game.quiz.test/table"));
        // An exception is needed because the method returns a reference and has nothing to refer
        // to after a timeout. The ASSERT macros work only in functions that return void.
        if (!world.until([&] { return *listener != nullptr; })) throw std::runtime_error("not heard");
        return **listener;
    }
};

TEST_F(Conversation, AGameAtAPublicTable) {
    const auto tables = listen(new game_tasks::TableInformationListenerTask);
    const auto lists = listen(new game_tasks::QuestionListListenerTask);
    const auto questions = listen(new game_tasks::QuestionListenerTask);
    const auto answers = listen(new game_tasks::AnswerListenerTask);
    const auto rounds = listen(new game_tasks::RoundResultListenerTask);
    const auto results = listen(new game_tasks::GameResultsListenerTask);

    auto* join = new game_tasks::JoinPublicGameTask;
    join->JoinPublicGame(buzz::Jid("game.quiz.test"), "", "public");
    // The result is copied into a string of its own, since the object returned by ask is a
    // temporary that ends with this statement.
    const std::string table = *ask(join).granted("<query xmlns='yarvel:iq:jointable'/>", "12@game.quiz.test/table");

    const YarvelTableInfoStruct& info = tell(tables,
                                             "<query xmlns='yarvel:iq:tableinfo'><tablestate>start_game</tablestate>"
                                             "<player><playerid>anna@quiz.test</playerid></player>"
                                             "<player><playerid>ben@quiz.test</playerid></player></query>");
    EXPECT_EQ(info.tableJid, table);
    EXPECT_EQ(info.players.size(), 2);

    const YarvelQuestionListStruct& list =
        tell(lists,
             "<query xmlns='yarvel:iq:questionlist'><question_list><id>q1</id></question_list>"
             "<question_list><id>q2</id></question_list></query>");
    // ASSERT stops the test here if the size is wrong. With EXPECT, the next line would still
    // index the list.
    ASSERT_EQ(list.questions.size(), 2);
    EXPECT_EQ(list.questions[0].sender, table);

    const YarvelQuestion& question = tell(questions,
                                          "<query xmlns='yarvel:iq:question'><id>q1</id><question>2 + 2?</question>"
                                          "<option><text>3</text></option><option><text>4</text></option></query>");
    EXPECT_EQ(question.id, list.questions[0].id);
    ASSERT_EQ(question.options.size(), 2);

    auto* answer = new game_tasks::YarvelSelectAnswerTask;
    // Everything in the answer comes from the question's record: its sender, its second option and
    // its id. That gives the 4 and q1 in the query expected below.
    answer->selectAnswer(buzz::Jid(question.sender), question.options[1].text, question.id);
    auto answered = ask(answer);
    // Compares exact text, so the order of answer before id and the double quotes matter too.
    EXPECT_EQ(answered.query, "<query xmlns=\"yarvel:iq:answer\"><answer>4</answer><id>q1</id></query>");
    EXPECT_EQ(*answered.granted("<query xmlns='yarvel:iq:answer'><answer>4</answer></query>", table), "4");

    const YarvelAnswer& processed = tell(answers,
                                         "<query xmlns='yarvel:iq:processanswer'><answer><player>"
                                         "<playerid>anna@quiz.test</playerid><correct>true</correct></player></answer>"
                                         "</query>");
    EXPECT_EQ(words(processed.sender, processed.player.id, processed.correct), table + " anna@quiz.test true");

    const YarvelRoundResultStruct& round = tell(rounds,
                                                "<query xmlns='yarvel:iq:broadcast:roundresult'><questionid>q1"
                                                "</questionid><correctans>4</correctans><claim><player>"
                                                "<playerid>anna@quiz.test</playerid><roundwinner>true</roundwinner>"
                                                "</player></claim></query>");
    EXPECT_EQ(round.questionId, question.id);
    // With an empty list, at throws and the test fails, whereas an index operator would read
    // outside the list.
    EXPECT_TRUE(round.players.at(0).roundWinner);

    const YarvelGameResult& game = tell(results,
                                        "<query xmlns='yarvel:iq:broadcast:results'><amountwon>100</amountwon>"
                                        "<yourposition>1</yourposition></query>");
    EXPECT_EQ(words(game.sender, game.amountWon, game.yourPosition), table + " 100 1");
}

}  // namespace
