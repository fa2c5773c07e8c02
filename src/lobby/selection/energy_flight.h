#pragma once

#include "widgets/kit.h"

namespace lobby {

// Paying for a public game: bolts fly from the energy bar to the play button, and when the last has landed a seat is
// asked for. No tap and no key does anything meanwhile. It outlasts the page on which it began.
class EnergyFlight {
public:
    explicit EnergyFlight(engine::Node& layer) : layer_(layer) {}

    void animateEnergy(engine::Vec2 from, engine::Vec2 to);
    bool isUnderWay() const { return touchDisableLayer_ != nullptr; }
    // Before the last bolt has landed, nothing is paid.
    void removeTouchDisableLayer();

private:
    void lastBoltLanded();

    engine::Node& layer_;
    engine::Ref<engine::Layer> touchDisableLayer_;
};

}  // namespace lobby
