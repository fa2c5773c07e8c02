#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "lobby/waiting/opponent_slot.h"

struct YarvelPlayer;

namespace lobby {

// The four opponent slots of a public table. A new player gets the slot that has been free for the longest time. If no
// slot is free, the player is not shown here.
class OpponentSearch {
public:
    OpponentSearch(engine::Node& layer, std::function<void()> onSlotHidden)
        : layer_(layer), onSlotHidden_(std::move(onSlotHidden)) {}

    void createSlots();  // the slots are hidden at first
    void show();
    void hide();
    void removeSlots();
    bool hasSlots() const { return !slots_.empty(); }

    // Shows the player in a free slot, unless the player already has one.
    void addPlayer(const YarvelPlayer& player);
    // Called when a player has left. If the table is still waiting for players, frees the slot, which then starts its
    // search animation again. Otherwise, the slot keeps showing the player.
    void removePlayerFromPlayerHolderFor(const std::string& playerId);
    void updateAvatarForID(const std::string& playerId);

    // Ends the search, and hides the slots one after the other.
    void animatePlayersToBottom();

private:
    engine::Ref<OpponentSlot> getEmptySlot();  // also removes the slot from `freeSlots_`
    void resetPlayerHolderFor(OpponentSlot& slot);
    OpponentSlot* getPlayerHolderFor(const std::string& playerId) const;

    engine::Node& layer_;
    std::function<void()> onSlotHidden_;
    std::vector<engine::Ref<OpponentSlot>> slots_;  // from top to bottom
    std::deque<engine::Ref<OpponentSlot>> freeSlots_;
};

}  // namespace lobby
