/*
 * Fills a layer with opponent slots and passes requests to show or animate them on to each slot.
 */
#include "lobby/spare/match_making_layer.h"

#include "lobby/spare/holder_positions.h"

using namespace engine;
using lobby::OpponentSlot;

Vec2 MatchMakingLayer::getHolderPosFor(int seat) {
    // Index 0 belongs to the local player, so seat 2 becomes index 3. A negative seat uses
    // `kSlotCount` as its index.
    return lobby::getHolderPosFor(seat < 0 ? OpponentSlot::kSlotCount : seat + 1);
}

MatchMakingLayer::MatchMakingLayer() {
    for (int index = 0; index < OpponentSlot::kSlotCount; ++index) {
        seats_.push_back(put(*this, create<OpponentSlot>(), OpponentSlot::slotPosition(index, 0.83f * height())));
    }
}

void MatchMakingLayer::showMatchMaking() {
    for (const auto& seat : seats_) seat->setVisible(true);
}

void MatchMakingLayer::shuffleAvatarsWhileSearching() {
    for (const auto& seat : seats_) seat->startSearchAnimation(OpponentSlot::AvatarOrder::Sequential);
}
