#pragma once

#include <string>
#include <vector>

#include "protocol/game/answers.h"
#include "session/insistence.h"

// The answers that the table may have missed. After a cut line it is sent all of them in one list, until it has taken
// that.
class OfflineAnswers {
public:
    void record(const std::string& answer, const std::string& questionId);  // the first one to each question
    void takeBack(const std::string& questionId);
    void send();

private:
    std::vector<YarvelSelectAnswerInfoStruct> answers_;  // in the order in which they were given
    engine::Ref<Insistence> sending_;
};
