/*
 * Passes news about the players to the local player's panel, the strip of the other players and
 * the count badge. Joins and game data go through updateUIWithPlayer, while round results go
 * through showRoundResult, which treats the local player's row apart from the rest. The strip is
 * created by showPlayers when it is first needed and dropped by hidePlayersForResult, so
 * gamePlayPageView_ may be null and is checked before use. isResultShown, supplied by the owner,
 * keeps the strip and the panel from returning over the result.
 */
#include "play/players_at_table.h"

#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "controller/play/party.h"
#include "platform/log.h"
#include "play/notices.h"
#include "widgets/kit.h"
#include "widgets/players/current_game.h"

using namespace engine;

PlayersAtTable::PlayersAtTable(Node& layer, Node& road, const PlayLayout& layout)
    : layer_(layer), ownPlayerPanel_(layer, layout) {
    // At this point isResultShown still has its default, which returns false.
    showTotalPlayerCount(road);
}

void PlayersAtTable::showTotalPlayerCount(Node& road) {
    constexpr float kCaptionOffset = 3;
    playerCountBadge_ = put(road, create<PlayerCountBadge>(1, kCaptionOffset), road.at(0.5f, 0));
    playerCountBadge_->setScale(0.85f);  // leaves room for the player's name above the badge
    updatePlayerCountLabel();
}

void PlayersAtTable::showPlayerInfoHolder() {
    gamePlayPageView_ = put(layer_, YarvelPageView::createYarvelPageView(), {}, play_z::kPlayers);
    gamePlayPageView_->setShowPlayerProfileNotifierCallback([this](bool show) { ownPlayerPanel_.setVisible(show); });
}

void PlayersAtTable::showPlayers(const YarvelGame& game) {
    if (!gamePlayPageView_ && hasOpponents() && !isResultShown()) showPlayerInfoHolder();
    // Works on a copy of the ids, so players can be removed during the loop. Without a strip the
    // list is empty, and the null pointer in the body is never reached.
    for (const std::string& playerId : getVectorOfPageViewPlayerIDs()) {
        if (!game.getPlayerInfoForId(playerId)) gamePlayPageView_->removePlayer(playerId);
    }
    for (const auto& player : game.getPlayers()) updateUIWithPlayer(*player);
}

std::vector<std::string> PlayersAtTable::getVectorOfPageViewPlayerIDs() const {
    return gamePlayPageView_ ? gamePlayPageView_->getVectorOfPlayerIDs() : std::vector<std::string>{};
}

void PlayersAtTable::updateUIWithPlayer(const YarvelPlayer& player) {
    if (gamePlayPageView_) gamePlayPageView_->addNewPlayer(player);
    if (controller().me().isMe(player.playerId)) activateMainPlayer(player);
    // Comes after the player was added to the strip, because the count is read from there.
    updatePlayerCountLabel();
}

// Calls onOwnPlayerStatusChanged, which has no default, unlike isResultShown, so the owner must
// assign it before the local player's record arrives.
void PlayersAtTable::activateMainPlayer(const YarvelPlayer& me) {
    if (!isRelearningGame()) offerLateJoin();
    ownPlayerPanel_.showPlayer(me);
    onOwnPlayerStatusChanged();
}

void PlayersAtTable::handlePlayerLeft(const std::string& playerId) {
    // The player is only disabled here; showPlayers removes the entry once the game no longer
    // lists that player.
    if (gamePlayPageView_) gamePlayPageView_->disablePlayer(playerId);
    if (controller().me().isMe(playerId)) ownPlayerPanel_.resetPlayerHolderFor();
}

void PlayersAtTable::activatePlayer(const std::string& playerId) {
    const auto* game = currentGame();
    if (const auto player = game ? game->getPlayerInfoForId(playerId) : nullptr) updateUIWithPlayer(*player);
}

void PlayersAtTable::showRoundResult(const std::vector<YarvelRoundResult>& results) {
    // The changes are collected so that the strip is sorted once, after all rows have their new
    // letters.
    std::vector<PenaltyLettersChange> rowsOfOthers;
    for (const YarvelRoundResult& row : results) {
        if (controller().me().isMe(row.player.id)) {
            updateYarvel(row.yarvel);
        } else if (gamePlayPageView_) {
            rowsOfOthers.push_back(gamePlayPageView_->updateYarvelLevelSprites(row.player.id, row.yarvel));
        }
    }
    offerLateJoin();
    if (gamePlayPageView_) gamePlayPageView_->sortAndReposition(rowsOfOthers);
}

void PlayersAtTable::markAnswer(const std::string& playerId, Verdict verdict) {
    const ANSWER_OVERLAY mark = verdict == Verdict::Right ? ANSWER_OVERLAY_CORRECT : ANSWER_OVERLAY_WRONG;
    if (gamePlayPageView_) gamePlayPageView_->showPlayersOverlays(playerId, mark);
}

void PlayersAtTable::updateYarvel(const std::string& letters) {
    auto* log = quobi::Log::getInstance();
    log->writeLog(quobi::Log::Debug, kPlayLogTag, "player id matched");
    log->writeLog(quobi::Log::Debug, kPlayLogTag, "current yarvel status %s", ownPlayerPanel_.penaltyLetters().c_str());
    log->writeLog(quobi::Log::Debug, kPlayLogTag, "round result yarvel status %s", letters.c_str());
    // Case is ignored, so "ab" after "AB" counts as no change. A repeated result therefore neither
    // blinks a letter nor shows the elimination warning a second time.
    if (toUpperCase(letters) == toUpperCase(ownPlayerPanel_.penaltyLetters())) return;
    ownPlayerPanel_.updateYarvelStatus(letters);
    // The player is out when there are as many letters as in the whole penalty word.
    if (letters.size() == kPenaltyWord.size()) showWarning("YOU ARE ELIMINATED");
}

void PlayersAtTable::offerLateJoin() {
    if (myStatus() != STATUS_NOT_PLAYING) return;
    controller().party().showLateJoinDialog(toUpperCase(currentGame()->penaltyLettersForLatecomer()));
}

void PlayersAtTable::updatePlayerCountLabel() {
    playerCountBadge_->setVisible(isPartyOrPrivateGame() && !isResultShown());
    // Without a strip, just the local player is counted.
    playerCountBadge_->setCount(gamePlayPageView_ ? gamePlayPageView_->getTotalPlayerCount() : 1);
}

void PlayersAtTable::hidePlayersForResult() {
    ownPlayerPanel_.setVisible(false);
    // The member is cleared first, so updatePlayerCountLabel below no longer asks the old strip,
    // while the local reference keeps it alive for the cleanup.
    if (const auto strip = std::exchange(gamePlayPageView_, nullptr)) {
        strip->ErasePageViewDataAndCLeanUp(true);
        strip->removeFromParent();
    }
    updatePlayerCountLabel();
}

void PlayersAtTable::showMainPlayerHolder() {
    // Lets callers ask for the panel at any time, for example after a profile was closed, without
    // covering the result.
    if (!isResultShown()) ownPlayerPanel_.setVisible(true);
}

Vec2 PlayersAtTable::getCoordinatesOfPlayerInPageView(const std::string& playerId) const {
    return gamePlayPageView_ ? gamePlayPageView_->getCoordinatesOfPlayerInPageView(playerId) : Vec2{};
}
