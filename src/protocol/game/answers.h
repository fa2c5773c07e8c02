#pragma once

#include <string>

#include "talk/jid.h"

// What the player tells about a question, and what the server says to it. Plain records: read on the XMPP thread, then
// owned by whoever gets them on the main thread.

// An answer that the player gave while there was no connection.
struct YarvelSelectAnswerInfoStruct {
    std::string answer;  // the text of the option
    std::string questionId;
};

// The server has taken note of them.
struct YarvelSelectAnswerListStruct {};

// The server has taken note that the picture or video of a question is here.
struct MediaDownloadStruct {};

namespace game_tasks {

struct ScreenShotNotifierStruct {
    std::string questionId;
    std::string error;
};

struct QuestionFeedbackNotifierStruct {
    buzz::Jid table;
    std::string error;
};

}  // namespace game_tasks
