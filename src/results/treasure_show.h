#pragma once

#include <cstdint>

#include "engine/pictures/sprite.h"
#include "engine/scene/layer.h"

// The winner's chest: over a dimmed screen it bursts open, shows the amount, and sends coins to the counter. It takes
// no touch, and hides itself after some four seconds.
class TreasureShow : public engine::Layer {
public:
    TreasureShow(std::int64_t amountWon, engine::Vec2 coinTarget);

private:
    void showAmount(std::int64_t amountWon);
    void sendCoins(engine::Vec2 coinTarget);

    engine::Ref<engine::Sprite> chest_;
};
