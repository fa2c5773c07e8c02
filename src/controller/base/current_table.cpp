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
    stay_ = nullptr;
    if (!before) return;
    before->close();
    if (!isCurrentTable(before->getTableId())) SignalLetGo();
    engine::performOnMainThread([before = std::move(before)] {});
}

void CurrentTable::validatePlayers() {
    if (currentGame_) currentGame_->validatePlayers();
}

void CurrentTable::setCountValuesForPowerUP(const std::string& powerUpId, int count) {
    if (currentGame_) currentGame_->setCountValuesForPowerUP(powerUpId, count);
}

void CurrentTable::holdNews(std::uint64_t milliseconds) {
    if (currentGame_) currentGame_->holdNews(milliseconds);
}

void CurrentTable::applyIncomingNetworkEvent() {
    if (currentGame_) currentGame_->applyIncomingNetworkEvent();
}

std::string CurrentTable::currentTableId() const { return currentGame_ ? currentGame_->getTableId() : ""; }

bool CurrentTable::isCurrentTable(const std::string& tableId) const { return sameAddress(currentTableId(), tableId); }

std::function<bool()> CurrentTable::presence() const {
    return [this, table = currentTableId()] { return table.empty() ? !currentGame_ : isCurrentTable(table); };
}

std::string CurrentTable::getGameType() const {
    if (currentGame_) return currentGame_->getTableType();
    return seat_.wish && !seat_.wish->kind.empty() ? seat_.wish->kind : game_type::kPublic;
}

void CurrentTable::standUpNextGame(const std::string& tableId, const std::string& playerState,
                                   const std::string& version) {
    stay_ =
        Insist<NextRoundNotifierTask>([=](auto& task) { task.standUpGame(buzz::Jid(tableId), playerState, version); },
                                      [this](bool ok, const auto&) {
                                          if (!ok) SignalStayRefused();
                                          return ok;
                                      });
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

engine::Ref<Insistence> CurrentTable::sendOfflineAnswerList(const std::string& tableId,
                                                            const std::vector<YarvelSelectAnswerInfoStruct>& answers,
                                                            std::function<void()> onTaken) {
    return Insist<AnswersListNotifierTask>([=](auto& task) { task.notifySelectedAnswers(buzz::Jid(tableId), answers); },
                                           [onTaken = std::move(onTaken)](bool ok, const auto&) {
                                               if (ok) onTaken();
                                               return ok;
                                           });
}

}  // namespace roles
