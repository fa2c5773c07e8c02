#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "protocol/social/players.h"

// Questions and how they were answered. Plain records: read on the XMPP thread, then owned by whoever gets them on the
// main thread.

struct YarvelOption {
    std::string text;  // shown, and sent back as the answer
    std::string position;
    std::string callTo;
};

struct YarvelQuestion {
    std::string sender;  // the table's id
    std::string type;    // "text", "image", "audio" or "video"
    std::string postable;
    std::string topic;
    std::string questionClass;
    std::string question;
    std::string id;
    std::string link;  // to its picture or sound
    std::string videoLink;
    std::string extraQuestionType;  // "ad", "survey" or neither
    std::string correctAnswer;
    std::string polledAnswer;
    std::string previousAnswer;
    int questionNumber = 0;         // in the game
    std::int64_t totalTimeout = 0;  // seconds; known only of the question that is open when the player sits down
    std::int64_t timeout = 0;       // seconds to answer in
    std::int64_t utcTimeout = 0;    // when answering ends, in seconds since 1970 on the server's clock
    std::vector<YarvelOption> options;
    std::vector<YarvelOption> alternateOptions;
    std::string debugInfo;
};

// The questions to come.
struct YarvelQuestionListStruct {
    std::vector<YarvelQuestion> questions;
    bool freshList = false;                  // those still waiting from earlier lists are void
    std::int64_t scheduledQuestionTime = 0;  // seconds from one question to the next
};

// How a player at the table has answered.
struct YarvelAnswer {
    std::string sender;  // the table's id
    TablePlayer player;
    bool correct = false;
    int time = 0;
};
