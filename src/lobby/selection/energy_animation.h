#pragma once

#include "widgets/kit.h"

namespace lobby {

// The animation that shows the payment for a public game. Bolts fly from the energy bar to the play button, and then a
// seat is requested from the server. Touches and keys are blocked during the animation. The animation continues even if
// the page is removed.
class EnergyAnimation {
public:
    explicit EnergyAnimation(engine::Node& layer) : layer_(layer) {}

    void animateEnergy(engine::Vec2 from, engine::Vec2 to);
    bool isRunning() const { return touchDisableLayer_ != nullptr; }
    // Unblocks touches and keys. If the animation is still running, the player gets the energy back, and no seat is
    // requested.
    void removeTouchDisableLayer();

private:
    void onLastBoltLanded();

    engine::Node& layer_;
    engine::Ref<engine::Layer> touchDisableLayer_;
};

}  // namespace lobby
