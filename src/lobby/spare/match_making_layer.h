#pragma once

#include <vector>

#include "lobby/waiting/opponent_slot.h"

// The four opponent slots without the rest of the lobby. The game does not use this class.
class MatchMakingLayer : public engine::Layer {
public:
    static engine::Ref<MatchMakingLayer> createMatchMakingLayer() { return engine::create<MatchMakingLayer>(); }
    // Returns the position on the road for seat 0 to 3.
    static engine::Vec2 getHolderPosFor(int seat);

    MatchMakingLayer();

    // Shows the slots without the search animation.
    void showMatchMaking();
    // Shows all avatars in turn in each slot, starting with a random one.
    void shuffleAvatarsWhileSearching();

private:
    std::vector<engine::Ref<lobby::OpponentSlot>> seats_;
};
