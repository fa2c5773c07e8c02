#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/game/bids.h"
#include "protocol/game/questions.h"

struct YarvelRoundResultStruct;
struct YarvelTournamentRoundResult;

// The state of a table, as YarvelGame stores it.

// The latest question.
struct TableQuestion {
    std::string questionId;
    std::string questionType;  // "text", "image", "audio" or "video"
    std::string questionTopic;
    std::string questionClass;  // selects the legend picture that is shown with the question
    std::string questionText;
    std::string questionLink;
    std::string questionVideoLink;
    std::string questionPostable;
    std::string questionDebugInfo;  // unused so far
    std::string extraQuestionType;  // "ad", "survey", or another text for an ordinary question
    int questionNumber = 0;
    std::int64_t questionTotalTimeout = 0;  // seconds from the start of the question to its end
    std::int64_t questionUtcTimeout = 0;    // the end of the question, in seconds on the server's clock
    std::vector<YarvelOption> options;      // without empty options
    std::vector<YarvelOption> alternateOptions;
    std::string correctAnswer;
    std::string polledAnswer;
    std::string previousAnswer;
};

TableQuestion makeTableQuestion(const YarvelQuestion& question);

// Compares two answers, ignoring the case of ASCII letters.
bool isSameAnswer(std::string_view first, std::string_view second);

// Returns true if the result belongs to the question. With a slow connection, the result of the previous question may
// arrive after the next question. Compares the question IDs. If an ID is missing, as in a tournament, compares the
// correct answers. If an answer is also missing, returns true.
bool isResultOf(const TableQuestion& question, const YarvelRoundResultStruct& result);
bool isResultOf(const TableQuestion& question, const YarvelTournamentRoundResult& result);

struct TableBidding {
    std::vector<YarvelCategoryInfo> biddingCategories;  // the categories on which the players can bid
    std::int64_t bidValue = 0;                          // the coins that one tap adds to a bid
    std::vector<YarvelCategoryBids> finalCategories;
    std::int64_t finalCategoriesTotal = 0;  // the value of the pot
    // The maximum number of categories to show. The server sends it with `biddingCategories`, and again with
    // `finalCategories`.
    int categoryListLength = 0;
};

// The tournament, and the player's results in it at the time when the player joined or came back to the table.
struct TableTournament {
    std::string tournamentId;
    std::string tournamentName;
    std::string playerRank;
    std::string questionsAsked;
    std::string questionsCorrect;
};

// The URLs of the pictures for the table's theme.
struct TableTheme {
    std::string themeUrl;
    std::string themeCloudUrl;
    std::string backgroundUrl;
    std::string housing1Url;
    std::string housing2Url;
};

struct RelearningTimeLimit {
    std::int64_t relearningTotalTime = 0;  // seconds
    std::int64_t relearningUtcTime = 0;    // the end of the relearning game, in seconds on the server's clock
};
