/*
 * Assigns the players of a table to a fixed set of opponent slots. `slots_` holds all slots for
 * display and lookup, and `freeSlots_` is a queue of those without a player. Adding a player takes
 * a slot from the front of the queue, and a player who leaves during the waiting phase returns it
 * to the back. `createSlots` must run before players are added, because without slots they are
 * ignored.
 */
#include "lobby/waiting/opponent_search.h"

#include "controller/flow/navigation.h"
#include "lobby/lobby_kit.h"
#include "table/bare_jid.h"

using namespace engine;

namespace lobby {
namespace {

// A tap on a slot does not open the player's profile.
void onSlotTapped() {
    if (controller().navigation().checkOnlineOrShowRetryDialog()) playTapSound();
}

}  // namespace

void OpponentSearch::createSlots() {
    // A repeated call replaces the old slots instead of placing new ones over them.
    removeSlots();
    const float room = visibleSize().height - roadLayerHeight;
    for (int index = 0; index < OpponentSlot::kSlotCount; ++index) {
        slots_.push_back(put(layer_, create<OpponentSlot>(onSlotTapped), OpponentSlot::slotPosition(index, room),
                             z::kOpponentSlots));
    }
    freeSlots_.assign(slots_.begin(), slots_.end());
}

void OpponentSearch::show() {
    for (const auto& slot : slots_) slot->showWithAnimation(tableState() <= TABLE_WAITING);
}

void OpponentSearch::hide() {
    for (const auto& slot : slots_) slot->setVisible(false);
}

void OpponentSearch::removeSlots() {
    for (const auto& slot : slots_) slot->removeFromParent();
    slots_.clear();
    freeSlots_.clear();
}

void OpponentSearch::addPlayer(const YarvelPlayer& player) {
    // Duplicates are rejected before `getEmptySlot`, which would already take a slot out of the
    // queue.
    if (player.playerId.empty() || getPlayerHolderFor(player.playerId)) return;
    const Ref<OpponentSlot> slot = getEmptySlot();
    if (!slot) return;
    const bool isGathering = tableState() == TABLE_WAITING || tableState() == TABLE_RESULTS;
    slot->showPlayer(player.playerId, player.playerName, player.getChipsForGamePlay(), isGathering);
}

void OpponentSearch::removePlayerFromPlayerHolderFor(const std::string& playerId) {
    OpponentSlot* slot = getPlayerHolderFor(playerId);
    // In any other state the slot keeps its player and does not return to the queue.
    if (slot && tableState() == TABLE_WAITING) resetPlayerHolderFor(*slot);
}

void OpponentSearch::resetPlayerHolderFor(OpponentSlot& slot) {
    slot.resetPlayerHolder();
    // Goes to the back of the queue. If slot 2 and then slot 0 become free in a full table, the
    // next player gets slot 2.
    freeSlots_.emplace_back(&slot);
}

void OpponentSearch::updateAvatarForID(const std::string& playerId) {
    if (OpponentSlot* slot = getPlayerHolderFor(playerId)) slot->updatePlayerPicture();
}

void OpponentSearch::animatePlayersToBottom() {
    float delay = 0;
    for (const auto& slot : slots_) {
        // Four slots get the delays 0.1, 0.2, 0.3 and 0.4 seconds. Each of them receives the
        // callback, not just the last.
        delay += 0.1f;
        slot->stopSearchAnimation();
        slot->hideWithAnimation(delay, onSlotHidden_);
    }
}

Ref<OpponentSlot> OpponentSearch::getEmptySlot() {
    if (freeSlots_.empty()) return nullptr;
    // Copies the reference before `pop_front` destroys the entry in the queue.
    const Ref<OpponentSlot> slot = freeSlots_.front();
    freeSlots_.pop_front();
    return slot;
}

OpponentSlot* OpponentSearch::getPlayerHolderFor(const std::string& playerId) const {
    for (const auto& slot : slots_) {
        // Compares bare JIDs, so IDs that differ only in their resource part belong to the same
        // player.
        if (isSameBareJid(slot->playerId(), playerId)) return slot.get();
    }
    return nullptr;
}

}  // namespace lobby
