#include "lobby/spare/match_making_layer.h"

#include "lobby/spare/places.h"

using namespace engine;
using lobby::Seat;

Vec2 MatchMakingLayer::getHolderPosFor(int seat) { return lobby::getHolderPosFor(seat < 0 ? Seat::kCount : seat + 1); }

MatchMakingLayer::MatchMakingLayer() {
    for (int index = 0; index < Seat::kCount; ++index) {
        seats_.push_back(put(*this, create<Seat>(), Seat::placeOf(index, 0.83f * height())));
    }
}

void MatchMakingLayer::showMatchMaking() {
    for (const auto& seat : seats_) seat->setVisible(true);
}

void MatchMakingLayer::shuffleAvatarsWhileSearching() {
    for (const auto& seat : seats_) seat->startSearching(Seat::Order::InTurn);
}
