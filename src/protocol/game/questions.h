#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "protocol/social/players.h"

// Records about questions and the players' answers. Those from the server are created on the XMPP thread and passed to
// the main thread.

struct YarvelOption {
    std::string text;  // shown to the player, and sent as the answer
    std::string position;
    std::string callTo;
};

struct YarvelQuestion {
    std::string sender;  // the table's ID; empty in YarvelTableInfoStruct
    std::string type;    // "text", "image", "audio" or "video"
    std::string postable;
    std::string topic;
    std::string questionClass;
    std::string question;
    std::string id;
    std::string link;  // URL of the picture or sound
    std::string videoLink;
    std::string extraQuestionType;  // "ad" or "survey"; any other text for a normal question
    std::string correctAnswer;
    std::string polledAnswer;
    std::string previousAnswer;
    int questionNumber = 0;  // number within the game
    // The total time to answer in seconds. Only set in YarvelTableInfoStruct, where `timeout` may be less than the
    // total time.
    std::int64_t totalTimeoutSeconds = 0;
    std::int64_t timeout = 0;  // time left to answer in seconds
    // End of the time to answer, in seconds since 1970 on the server's clock.
    std::int64_t answerDeadlineUtc = 0;
    std::vector<YarvelOption> options;
    std::vector<YarvelOption> alternateOptions;
    std::string debugInfo;
};

// A list of the next questions.
struct YarvelQuestionListStruct {
    std::vector<YarvelQuestion> questions;
    // True if the remaining questions of earlier lists must be dropped.
    bool replacesEarlierQuestions = false;
    std::int64_t questionIntervalSeconds = 0;  // time between two questions
};

// Reports that a player at the table has answered a question.
struct YarvelAnswer {
    std::string sender;  // the table's ID
    TablePlayer player;
    bool correct = false;
    int time = 0;
};
