#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "protocol/social/players.h"

// Records with the results of rounds and games. Those from the server are created on the XMPP thread and passed to the
// main thread.

// The result of one player in a round. Each round consists of one question.
struct YarvelRoundResult {
    std::string sender;  // the table's ID
    TablePlayer player;
    bool isRoundWinner = false;
    // Penalty letters that the player has collected so far. The game is over for the player after six letters.
    std::string yarvel;
    std::string answerCorrect;
    std::string correctAnswer;
    std::string fastest;
    double time = 0;
};

struct YarvelRoundResultStruct {
    std::vector<YarvelRoundResult> players;
    int timeSavedMs = 0;
    std::string surveyNext;
    std::string questionId;
};

// The result of one player in the game.
struct YarvelOtherPlayer {
    std::string id;
    std::string name;
    std::string updatedMoney;
    std::string playerState;
    std::string resultType;
    std::string trophy;
    std::string time;
    std::string answer;
};

// The player's own result of a game, with the results of all players.
struct YarvelGameResult {
    std::string sender;  // the table's ID
    TablePlayer player;
    std::string xp;
    std::string nextXp;
    std::string yarvel;  // collected penalty letters
    std::string title;
    std::string tableType;
    std::string resultPageUrl;
    bool isRelearningGameCompleted = false;
    std::int64_t amountWon = 0;
    std::int64_t boot = 0;
    std::int64_t bidAmount = 0;
    std::int64_t totalBid = 0;
    std::int64_t money = 0;
    int energy = 0;
    int yourPosition = 0;
    int totalQuestions = 0;
    int totalCorrectAnswers = 0;
    float fastestQuestions = 0;
    std::int64_t totalAnswerTimeMs = 0;
    std::vector<YarvelOtherPlayer> otherPlayers;
    std::int64_t timeout = 0;
    std::int64_t autoReplayDeadlineUtc = 0;
};

// The player's own result of a tournament round.
struct TournamentPlayerRoundResult {
    std::string answerCorrect;  // "true", "false" or "notanswered"
    std::string questionsAsked;
    std::string correctAnswers;
    std::string totalPlayers;
    std::string yourRank;
};

struct YarvelTournamentRoundResultLeaderBoardData {
    std::string playerName;
    std::string rank;
    std::string time;  // in seconds
    std::string correctAnswers;
    std::string totalAnswers;
};

struct YarvelMiniLeaderBoardInfo {
    std::string title;  // kind of leaderboard: "topPlayer", "yourRank", "friendsRank" or "superfast"
    std::string dataTitle;
    std::string dataTitle2;
    std::string titleImageUrl;
    std::vector<YarvelTournamentRoundResultLeaderBoardData> rows;
};

struct YarvelTournamentRoundResult {
    std::optional<TournamentPlayerRoundResult> playerResult;
    std::optional<YarvelMiniLeaderBoardInfo> miniLeaderboard;
    std::string timeLeftText;
    std::string correctAnswer;
    std::string tableId;
    std::string marquee;
};
