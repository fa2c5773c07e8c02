#pragma once

#include <string>

#include "talk/jid.h"

// Records about the player's answers to questions and feedback on questions. They are created on the XMPP thread and
// passed to the main thread.

// An answer that the player gave without a connection to the server.
struct YarvelSelectAnswerInfoStruct {
    std::string answer;  // the text of the option
    std::string questionId;
};

// The server's confirmation that it has received the answers which the player gave without a connection.
struct YarvelSelectAnswerListStruct {};

// The server's reply to the report that the picture or video of a question has been downloaded.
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
