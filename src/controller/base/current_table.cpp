#include "controller/base/current_table.h"

#include "controller/base/request.h"
#include "engine/device/settings.h"
#include "platform/settings_keys.h"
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
    return way_ && !way_->kind.empty() ? way_->kind : game_type::kPublic;
}

std::shared_ptr<WayToTable> CurrentTable::setOut(WayToTable way) {
    if (way_ && way_->leadsWhere(way)) return nullptr;
    if (!way.keepsLink) forgetLink();
    givenBack_.clear();
    way_ = std::make_shared<WayToTable>(std::move(way));
    return way_;
}

void CurrentTable::seatGranted(const std::string& tableId) {
    way_->seatAt = tableId;
    forgetLink();
}

void CurrentTable::endWay() {
    forgetLink();
    if (std::exchange(way_, nullptr)) SignalWayEnded();
}

void CurrentTable::forgetLink() {
    engine::settings().setText(keys::kParkedPartyCode, "");
    engine::settings().setText(keys::kParkedPublicJoin, "");
}

void CurrentTable::loseWay() { way_ = nullptr; }

void CurrentTable::markGivenBack(const std::string& tableId) { givenBack_ = tableId; }

void CurrentTable::giveBack(const std::string& tableId) {
    markGivenBack(tableId);
    launchRequest<LeaveGameTask>([tableId](auto& task) { task.LeaveGame(buzz::Jid(tableId)); });
}

void CurrentTable::refuseLateSeat(const std::string& tableId, const WayToTable& asked) {
    if (isCurrentTable(tableId)) return;  // its description has been quicker
    if (way_ ? !way_->leadsWhere(asked) : !currentGame_) giveBack(tableId);
}

bool CurrentTable::isGivenBack(const std::string& tableId) const { return sameAddress(givenBack_, tableId); }

void CurrentTable::standUpNextGame(const std::string& tableId, const std::string& playerState,
                                   const std::string& version) {
    constexpr int kTries = 3;
    stay_ = std::make_shared<StayForNextGame>(tableId, playerState, version);
    tellOfStay(kTries);
}

void CurrentTable::tellOfStay(int tries) {
    const auto onReply = [this, tries, told = std::weak_ptr(stay_)](bool ok, const auto&) {
        if (!ok && tries > 1 && !told.expired() && isCurrentTable(stay_->tableId)) tellOfStay(tries - 1);
    };
    launchRequest<NextRoundNotifierTask>(
        [stay = *stay_](auto& task) { task.standUpGame(buzz::Jid(stay.tableId), stay.playerState, stay.version); },
        onReply);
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
