/*
 * Queues answers by question id and sends the whole queue to the current table. Acceptance trims
 * the queue, and a removal during sending starts a new request.
 */
#include "play/offline_answers.h"

#include <algorithm>

#include "controller/base/current_table.h"
#include "controller/game_controller.h"
#include "widgets/players/current_game.h"

void OfflineAnswers::record(const std::string& answer, const std::string& questionId) {
    if (std::ranges::count(answers_, questionId, &YarvelSelectAnswerInfoStruct::questionId) > 0) return;
    answers_.push_back({answer, questionId});
}

void OfflineAnswers::remove(const std::string& questionId) {
    std::erase_if(answers_, [&questionId](const auto& answer) { return answer.questionId == questionId; });
    // A list that is still being sent may contain the removed answer, so this sends only the remaining answers instead.
    if (sendRequest_ && !sendRequest_->IsFinished()) send();
}

void OfflineAnswers::send() {
    sendRequest_ = nullptr;
    const auto* game = currentGame();
    if (!game || answers_.empty()) return;
    // `end` is the number of answers in this request: if two were sent and a third was recorded
    // meanwhile, acceptance erases two and keeps the third.
    const auto onAccepted = [this, end = answers_.size()] { answers_.erase(answers_.begin(), answers_.begin() + end); };
    sendRequest_ = controller().table().sendOfflineAnswerList(game->getTableId(), answers_, onAccepted);
}
