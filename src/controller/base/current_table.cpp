#include "controller/base/current_table.h"

#include "controller/base/request.h"
#include "protocol/game/question_requests.h"
#include "protocol/game/table_requests.h"
#include "table/same_address.h"
#include "table/yarvel_game.h"

using namespace game_tasks;

namespace roles {

void CurrentTable::setCurrentGame(std::shared_ptr<YarvelGame> game) {
    std::shared_ptr<YarvelGame> before = std::exchange(currentGame_, std::move(game));
    if (!before) return;
    before->close();
    engine::performOnMainThread([before = std::move(before)] {});
}

std::string CurrentTable::currentTableId() const { return currentGame_ ? currentGame_->getTableId() : ""; }

bool CurrentTable::isCurrentTable(const std::string& tableId) const { return sameAddress(currentTableId(), tableId); }

void CurrentTable::standUpNextGame(const std::string& tableId, const std::string& playerState,
                                   const std::string& version) {
    launchRequest<NextRoundNotifierTask>(
        [=](auto& task) { task.standUpGame(buzz::Jid(tableId), playerState, version); });
}

void CurrentTable::sendFeedback(const std::string& tableId, const std::string& questionId,
                                const std::string& feedback) {
    launchRequest<QuestionFeedbackNotifierTask>(
        [=](auto& task) { task.sendFeedback(buzz::Jid(tableId), questionId, feedback); });
}

void CurrentTable::sendScreenShotQuestionId(const std::string& questionId) {
    launchRequest<ScreenShotNotifierTask>(
        [=](auto& task, const buzz::Jid& gameServer) { task.sendScreenShotQuesTionID(gameServer, questionId); });
}

void CurrentTable::sendOfflineAnswerList(const std::string& tableId,
                                         const std::vector<YarvelSelectAnswerInfoStruct>& answers) {
    launchRequest<AnswersListNotifierTask>(
        [=](auto& task) { task.notifySelectedAnswers(buzz::Jid(tableId), answers); });
}

}  // namespace roles
