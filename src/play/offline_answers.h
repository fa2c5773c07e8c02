#pragma once

#include <string>
#include <vector>

#include "protocol/game/answers.h"
#include "session/persistent_request.h"

// The player's answers since the last list that the server has accepted. After a lost connection, all of them are sent
// in a new list, because the server may have missed some. The list is sent repeatedly until the server accepts it.
class OfflineAnswers {
public:
    // Ignores further answers to the same question.
    void record(const std::string& answer, const std::string& questionId);
    void remove(const std::string& questionId);
    void send();

private:
    std::vector<YarvelSelectAnswerInfoStruct> answers_;  // in the order in which they were given
    engine::Ref<PersistentRequest> sendRequest_;
};
