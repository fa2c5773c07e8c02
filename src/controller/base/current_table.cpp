/*
 * Swaps the model of the current table, passes changes on to it, and sends requests that concern
 * the game. There may be no model, so the functions that use it test for that first and then do
 * nothing or return a fallback. Requests that must arrive are repeated until one is accepted or
 * their handle is released.
 */
#include "controller/base/current_table.h"

#include "controller/base/request.h"
#include "protocol/game/question_requests.h"
#include "protocol/game/table_requests.h"
#include "table/bare_jid.h"
#include "table/yarvel_game.h"

using namespace game_tasks;

namespace roles {

void CurrentTable::setCurrentGame(std::shared_ptr<YarvelGame> game) {
    // The new model is in place before the old one closes, so code that runs during close() or in
    // the signals already sees the new state.
    std::shared_ptr<YarvelGame> previousGame = std::exchange(currentGame_, std::move(game));
    // Releasing the handle stops a standUpNextGame() request that is still being repeated.
    nextGameRequest_ = nullptr;
    if (previousGame) {
        previousGame->close();
        // If the new model belongs to the same table, only SignalTableJoined is emitted.
        if (!isCurrentTable(previousGame->getTableId())) SignalTableLeft();
        // The empty task just carries this reference to the old model, so that the model outlives
        // the event of its own that may have led to this call.
        engine::performOnMainThread([previousGame = std::move(previousGame)] {});
    }
    if (currentGame_) SignalTableJoined();
}

void CurrentTable::validatePlayers() {
    if (currentGame_) currentGame_->validatePlayers();
}

void CurrentTable::setCountValuesForPowerUP(const std::string& powerUpId, int count) {
    if (currentGame_) currentGame_->setCountValuesForPowerUP(powerUpId, count);
}

void CurrentTable::delayIncomingEvents(std::uint64_t milliseconds) {
    if (currentGame_) currentGame_->delayIncomingEvents(milliseconds);
}

void CurrentTable::applyIncomingNetworkEvent() {
    if (currentGame_) currentGame_->applyIncomingNetworkEvent();
}

std::string CurrentTable::currentTableId() const { return currentGame_ ? currentGame_->getTableId() : ""; }

bool CurrentTable::isCurrentTable(const std::string& tableId) const { return isSameBareJid(currentTableId(), tableId); }

std::function<bool()> CurrentTable::makeSameTableCheck() const {
    // The ID is copied now and compared later. A check made at a table stays true when that
    // table's model is replaced; one made without a table is false while there is a table. The
    // check reads this object, so it must not outlive it.
    return [this, table = currentTableId()] { return table.empty() ? !currentGame_ : isCurrentTable(table); };
}

std::string CurrentTable::getGameType() const {
    if (currentGame_) return currentGame_->getTableType();
    return seatState_.requestedSeat && !seatState_.requestedSeat->gameType.empty() ? seatState_.requestedSeat->gameType
                                                                                   : game_type::kPublic;
}

void CurrentTable::standUpNextGame(const std::string& tableId, const std::string& playerState,
                                   const std::string& version) {
    nextGameRequest_ = RequestUntilAccepted<NextRoundNotifierTask>(
        [=](auto& task) { task.standUpGame(buzz::Jid(tableId), playerState, version); },
        [this](bool ok, const auto&) {
            // Returning false makes the request repeat, so this signal can be emitted several
            // times for one call.
            if (!ok) SignalNextGameRequestRejected();
            return ok;
        });
}

void CurrentTable::sendFeedback(const std::string& tableId, const std::string& questionId,
                                const std::string& feedback) {
    sendRequest<QuestionFeedbackNotifierTask>([=](auto& task) {
        task.keeps_login_without_reply = true;  // The game does not need the reply.
        task.sendFeedback(buzz::Jid(tableId), questionId, feedback);
    });
}

void CurrentTable::sendScreenShotQuestionId(const std::string& questionId) {
    sendRequest<ScreenShotNotifierTask>([=](auto& task, const buzz::Jid& gameServer) {
        task.keeps_login_without_reply = true;  // The game does not need the reply.
        task.sendScreenShotQuesTionID(gameServer, questionId);
    });
}

engine::Ref<PersistentRequest> CurrentTable::sendOfflineAnswerList(
    const std::string& tableId, const std::vector<YarvelSelectAnswerInfoStruct>& answers,
    std::function<void()> onAccepted) {
    // The answers are captured by value, because a repeated attempt needs them after the caller's
    // list may be gone.
    return RequestUntilAccepted<AnswersListNotifierTask>(
        [=](auto& task) { task.notifySelectedAnswers(buzz::Jid(tableId), answers); },
        [onAccepted = std::move(onAccepted)](bool ok, const auto&) {
            if (ok) onAccepted();
            return ok;
        });
}

}  // namespace roles
