#pragma once

#include <string>
#include <vector>

// How one player did in a round.
struct YarvelRoundResult {
    std::string sender;  // the table's id
    std::string playerName;
    std::string playerId;
    std::string level;
    bool roundWinner = false;
    std::string yarvel;  // the penalty letters collected so far; six end the player's game
    std::string answerCorrect;
    std::string correctAnswer;
    std::string fastest;
    double time = 0;
};

struct YarvelRoundResultStruct {
    std::vector<YarvelRoundResult> players;
    int timeSaved = 0;  // milliseconds
    std::string surveyNext;
    std::string questionId;
};
