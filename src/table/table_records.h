#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/game/bids.h"
#include "protocol/game/questions.h"

struct YarvelRoundResultStruct;
struct YarvelTournamentRoundResult;

// What the model knows of its table, by subject.

// The question that was asked last.
struct TableQuestion {
    std::string questionId;
    std::string questionType;  // "text", "image", "audio" or "video"
    std::string questionTopic;
    std::string questionClass;  // the key of its legend
    std::string questionText;
    std::string questionLink;
    std::string questionVideoLink;
    std::string questionPostable;
    std::string questionDebugInfo;
    std::string extraQuestionType;  // "ad", "survey" or neither
    int questionNumber = 0;
    std::int64_t questionTotalTimeout = 0;  // the seconds it lasts in all
    std::int64_t questionUtcTimeout = 0;    // its end on the server's clock
    std::vector<YarvelOption> options;      // none of them empty
    std::vector<YarvelOption> alternateOptions;
    std::string correctAnswer;
    std::string polledAnswer;
    std::string previousAnswer;
};

TableQuestion asTableQuestion(const YarvelQuestion& question);

// The case of ASCII letters does not count.
bool sameAnswer(std::string_view one, std::string_view other);

// A slow line brings the result of one question when the next is open already. A result belongs to the question whose
// id it names; if it names none, as in a tournament, to the one whose right answer it carries; and if it has neither,
// to the open one.
bool isResultOf(const TableQuestion& question, const YarvelRoundResultStruct& result);
// Two questions in a row may both be answered by "True". Then the number of questions that the player has been asked
// tells the results apart. A player who came into the running game has missed some.
bool isResultOf(const TableQuestion& question, const YarvelTournamentRoundResult& result, int missed);
int questionsMissed(const TableQuestion& question, const YarvelTournamentRoundResult& itsResult);

struct TableBidding {
    std::vector<YarvelCategoryInfo> biddingCategories;  // on offer
    std::int64_t bidValue = 0;                          // the unit of every bid
    std::vector<YarvelCategoryBids> finalCategories;
    std::int64_t finalCategoriesTotal = 0;  // the pot
    int categoryListLength = 0;             // of the list that came last
};

// How the player stood in a tournament on sitting down.
struct TableTournament {
    std::string tournamentId;
    std::string tournamentName;
    std::string playerRank;
    std::string questionsAsked;
    std::string questionsCorrect;
};

// Pictures that dress the table up.
struct TableTheme {
    std::string themeUrl;
    std::string themeCloudUrl;
    std::string backgroundUrl;
    std::string housing1Url;
    std::string housing2Url;
};

struct TableRelearning {
    std::int64_t relearningTotalTime = 0;  // seconds
    std::int64_t relearningUtcTime = 0;    // its end on the server's clock
};
