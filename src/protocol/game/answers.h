#pragma once

#include <string>

#include "talk/jid.h"

// Records about what the player and the game report about questions, such as answers and feedback. Those from the
// server are created on the XMPP thread and passed to the main thread.

// An answer that may have been lost with the connection to the server.
struct YarvelSelectAnswerInfoStruct {
    std::string answer;  // the text of the option
    std::string questionId;
};

// The table's reply after the game has sent a list of answers that may have been lost.
struct YarvelSelectAnswerListStruct {};

// The table's reply to the report that the media of a question have been downloaded.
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
