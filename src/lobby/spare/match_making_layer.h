#pragma once

#include <vector>

#include "lobby/waiting/seat.h"

// The four seats of the search by themselves, without the lobby. Nothing shows it at present.
class MatchMakingLayer : public engine::Layer {
public:
    static engine::Ref<MatchMakingLayer> createMatchMakingLayer() { return engine::create<MatchMakingLayer>(); }
    // On the road, for seat 0 to 3.
    static engine::Vec2 getHolderPosFor(int seat);

    MatchMakingLayer();

    // Only the empty windows.
    void showMatchMaking();
    // The faces pass through each window in their order, from one picked at random.
    void shuffleAvatarsWhileSearching();

private:
    std::vector<engine::Ref<lobby::Seat>> seats_;
};
