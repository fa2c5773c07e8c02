/*
 * Pushes two round results into a listener task and compares the records made from them, one with
 * two players and one without a `claim` element.
 */
#include "message_test.h"
#include "protocol/result_pushes.h"

namespace {

using ResultMessages = MessageTest;

TEST_F(ResultMessages, RoundResult) {
    const auto round = push(new game_tasks::RoundResultListenerTask,
                            "<query xmlns='yarvel:iq:broadcast:roundresult'>"
                            "<correctans>B</correctans><fastest>ben</fastest><time_saved>2500</time_saved>"
                            "<survey_next>true</survey_next><questionid>q7</questionid><claim>"
                            "<player><playerid>1</playerid><playername>Anna</playername><level>3</level>"
                            "<roundwinner>true</roundwinner><answercorrect>true</answercorrect>"
                            "<yarvel>YA</yarvel><time>4200</time></player>"
                            "<player><playerid>2</playerid><roundwinner>yes</roundwinner><time>late</time></player>"
                            "</claim></query>",
                            "12@game.quiz.test/table");
    EXPECT_EQ(round->timeSaved, 2500);
    EXPECT_EQ(round->surveyNext, "true");
    EXPECT_EQ(round->questionId, "q7");
    ASSERT_EQ(round->players.size(), 2);
    const YarvelRoundResult& anna = round->players[0];
    // Joined without separators: id 1, name Anna, level 3, answer true and letters YA.
    EXPECT_EQ(anna.player.id + anna.player.name + anna.player.level + anna.answerCorrect + anna.yarvel, "1Anna3trueYA");
    EXPECT_TRUE(anna.roundWinner);
    EXPECT_EQ(anna.time, 4200);
    const YarvelRoundResult& other = round->players[1];
    // Sender, correct answer and fastest player stand outside the `player` element but are found
    // in the player's record too. The sender has lost its resource "/table".
    EXPECT_EQ(other.sender + other.player.id + other.correctAnswer + other.fastest, "12@game.quiz.test2Bben");
    // Only the first player's "true" makes a winner, "yes" does not.
    EXPECT_FALSE(other.roundWinner);
    // A time that is not a number gives 0.
    EXPECT_EQ(other.time, 0);

    const auto nobody = push(new game_tasks::RoundResultListenerTask,
                             "<query xmlns='yarvel:iq:broadcast:roundresult'><questionid>q8</questionid></query>");
    EXPECT_TRUE(nobody->players.empty());
    // Without a `claim` the question id is not read either, although the message contains q8.
    EXPECT_EQ(nobody->questionId, "");
}

}  // namespace
