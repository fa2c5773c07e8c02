/*
 * Feeds result messages as XML to listener tasks and compares every field of the records that
 * `receivePush` returns. Where fields are texts, `makeElements` turns a list of names into
 * elements that contain their own names, and `joinFields` puts the fields back together with
 * blanks between them. The outcome must equal the list, so a swapped, missing or misread field
 * shows up as a wrong word. Numbers, flags and nested records are checked with separate values.
 */
#include "protocol/game/result_pushes.h"
#include "message_test.h"

namespace {

using ResultPushParsing = MessageTest;

TEST_F(ResultPushParsing, ReadsAllFieldsOfARoundResult) {
    const auto round =
        receivePush(new game_tasks::RoundResultListenerTask,
                    "<query xmlns='yarvel:iq:broadcast:roundresult'>"
                    "<correctans>B</correctans><fastest>ben</fastest><time_saved>2500</time_saved>"
                    "<survey_next>true</survey_next><questionid>q7</questionid><claim>"
                    "<player><playerid>1</playerid><playername>Anna</playername><level>3</level>"
                    "<roundwinner>true</roundwinner><answercorrect>true</answercorrect>"
                    "<yarvel>YA</yarvel><time>4200</time></player>"
                    "<player><playerid>2</playerid><roundwinner>yes</roundwinner><time>late</time></player>"
                    "</claim></query>",
                    "12@game.quiz.test/table");
    EXPECT_EQ(round->timeSavedMs, 2500);
    EXPECT_EQ(round->surveyNext, "true");
    EXPECT_EQ(round->questionId, "q7");
    // Stops the test here if the number is wrong, because the lines below index into the list.
    ASSERT_EQ(round->players.size(), 2);
    const YarvelRoundResult& anna = round->players[0];
    EXPECT_EQ(anna.player.id + anna.player.name + anna.player.level + anna.answerCorrect + anna.yarvel, "1Anna3trueYA");
    EXPECT_TRUE(anna.isRoundWinner);
    EXPECT_EQ(anna.time, 4200);
    const YarvelRoundResult& other = round->players[1];
    // These values come from three places: the sender from the stanza, without its resource, the
    // id from the player, and B and ben from the query around the players.
    EXPECT_EQ(other.sender + other.player.id + other.correctAnswer + other.fastest, "12@game.quiz.test2Bben");
    // The text must be "true" to count as a win, so the "yes" of the second player is false.
    EXPECT_FALSE(other.isRoundWinner);
    // The text "late" contains no number, which yields 0 and not an error.
    EXPECT_EQ(other.time, 0);

    const auto nobody =
        receivePush(new game_tasks::RoundResultListenerTask,
                    "<query xmlns='yarvel:iq:broadcast:roundresult'><questionid>q8</questionid></query>");
    EXPECT_TRUE(nobody->players.empty());
    // The id q8 is in the message but stays unread, because there is no `claim` element.
    EXPECT_EQ(nobody->questionId, "");
}

TEST_F(ResultPushParsing, ReadsAllFieldsOfAGameResult) {
    // The names are listed in the order in which the fields are joined below. Whoever adds a name
    // here has to add the field at the same place.
    const std::string texts = "playerid playername level xp nextxp yarvel title table_type result_link";
    const std::string others =
        "otherplayerid otherplayername otherplayerupdatedmoney player_state result_type player_trophy time answer";
    // The amounts lie above 4294967295, so a field of 32 bits could not hold them. Each one ends
    // in a different digit, which exposes two swapped fields. The second `players` element has
    // nothing but a state.
    const std::string query =
        "<query xmlns='yarvel:iq:broadcast:results'>" + makeElements(texts) +
        "<amountwon>5000000001</amountwon><boot>5000000002</boot><bidamount>5000000003</bidamount>"
        "<totalbid>5000000004</totalbid><money>5000000005</money><energy>6</energy><yourposition>7</yourposition>"
        "<totalq>8</totalq><totalcorrect>9</totalcorrect><fastestq>10</fastestq><totaltime>11</totaltime>"
        "<timeout>12.9</timeout><utc_timeout>5000000013</utc_timeout>"
        "<relearning_game_completed>true</relearning_game_completed>"
        "<allplayers><players>" +
        makeElements(others) + "</players><players><player_state>left</player_state></players></allplayers></query>";
    const auto game = receivePush(new game_tasks::GameResultsListenerTask, query, "12@game.quiz.test/table");
    EXPECT_EQ(joinFields(game->player.id, game->player.name, game->player.level, game->xp, game->nextXp, game->yarvel,
                         game->title, game->tableType, game->resultPageUrl),
              texts);
    EXPECT_EQ(joinFields(game->sender, game->amountWon, game->boot, game->bidAmount, game->totalBid, game->money),
              "12@game.quiz.test 5000000001 5000000002 5000000003 5000000004 5000000005");
    // The timeout 12.9 is cut to 12, while the deadline 5000000013 again needs more than 32 bits.
    EXPECT_EQ(joinFields(game->energy, game->yourPosition, game->totalQuestions, game->totalCorrectAnswers,
                         game->fastestQuestions, game->totalAnswerTimeMs, game->timeout, game->autoReplayDeadlineUtc,
                         game->isRelearningGameCompleted),
              "6 7 8 9 10 11 12 5000000013 true");
    ASSERT_EQ(game->otherPlayers.size(), 2);
    const YarvelOtherPlayer& other = game->otherPlayers[0];
    EXPECT_EQ(joinFields(other.id, other.name, other.updatedMoney, other.playerState, other.resultType, other.trophy,
                         other.time, other.answer),
              others);
    // The missing id is empty, so only the state remains of the joined text. A player with a
    // single field is still listed.
    EXPECT_EQ(game->otherPlayers[1].id + game->otherPlayers[1].playerState, "left");
}

TEST_F(ResultPushParsing, ReadsAllFieldsOfATournamentRoundResult) {
    // Wraps the children in the query, so that the full message and the empty one below take the
    // same path.
    const auto pushRound = [this](const std::string& children) {
        return receivePush(new game_tasks::TournamentRoundResultListenerTask,
                           "<query xmlns='yarvel:iq:broadcast:tourroundresult'>" + children + "</query>");
    };
    const std::string texts = "time_left correctans tableid marquee";
    // These values are counts by name, but the record keeps them as texts, otherwise the names
    // could not come back unchanged.
    const std::string figures = "answercorrect num_questions_asked num_correct_answer total_players your_rank";
    const std::string titles = "title1 data_title data_title2 title_image_url";
    const std::string columns = "playername rank time no_correct_ans totalans";
    const auto round = pushRound(makeElements(texts) + "<player>" + makeElements(figures) +
                                 "</player><mini_leaderboard>" + makeElements(titles) + "<player_data>" +
                                 makeElements(columns) + "</player_data><player_data/></mini_leaderboard>");
    EXPECT_EQ(joinFields(round->timeLeftText, round->correctAnswer, round->tableId, round->marquee), texts);
    // Both parts are optional and are dereferenced below, so the test must stop here if one is
    // absent.
    ASSERT_TRUE(round->playerResult && round->miniLeaderboard);
    const TournamentPlayerRoundResult& player = *round->playerResult;
    EXPECT_EQ(joinFields(player.answerCorrect, player.questionsAsked, player.correctAnswers, player.totalPlayers,
                         player.yourRank),
              figures);
    const YarvelMiniLeaderBoardInfo& board = *round->miniLeaderboard;
    EXPECT_EQ(joinFields(board.title, board.dataTitle, board.dataTitle2, board.titleImageUrl), titles);
    // The empty `player_data` element also makes a row, so the number of rows equals the number of
    // elements.
    ASSERT_EQ(board.rows.size(), 2);
    const YarvelTournamentRoundResultLeaderBoardData& row = board.rows[0];
    EXPECT_EQ(joinFields(row.playerName, row.rank, row.time, row.correctAnswers, row.totalAnswers), columns);

    const auto bare = pushRound("");
    // Without their elements the two parts are absent, which differs from being present with empty
    // fields.
    EXPECT_FALSE(bare->playerResult || bare->miniLeaderboard);
}

TEST_F(ResultPushParsing, ReadsTheSummaryOfRelearningGames) {
    // The element `sku` occurs at two levels here, directly in the query and inside `enable`, to
    // show which one is read.
    const auto popup = receivePush(new game_tasks::RelearningGameplayPopupListenerTask,
                                   "<query xmlns='yarvel:iq:relearninggameplaypopupinfo'>" +
                                       makeElements("attempted moretocome correctlyanswered sku") +
                                       "<time>30 s</time><enable><sku>a</sku><sku>b</sku></enable></query>");
    // The unit is removed from the time: "30 s" becomes "30".
    EXPECT_EQ(joinFields(popup->attempted, popup->moretocome, popup->correctlyanswered, popup->time),
              "attempted moretocome correctlyanswered 30");
    // Only the entries inside `enable` are collected, so the text "sku" from the query itself is
    // missing. The extra parentheses keep the macro from splitting its argument at the comma in
    // the braces.
    EXPECT_EQ(popup->sku, (std::vector<std::string>{"a", "b"}));
}

}  // namespace
