#pragma once

#include <cstdint>
#include <functional>

#include "engine/pictures/sprite.h"
#include "engine/scene/layer.h"

// The animation for a player on one of the first three places. A treasure chest opens on a dimmed screen, the amount
// appears, and coins fly to the coin counter. The layer ignores touches, and hides itself after about four seconds.
class TreasureAnimation : public engine::Layer {
public:
    TreasureAnimation(std::int64_t amountWon, engine::Vec2 coinTarget, std::function<void()> onEnd);

private:
    void showAmountWon(std::int64_t amountWon);
    void animateCoins(engine::Vec2 coinTarget);

    engine::Ref<engine::Sprite> treasureChest_;
};
