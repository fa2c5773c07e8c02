#pragma once

#include "widgets/kit.h"

// Animations of the lobby's buttons.
namespace lobby {

// Lets the node grow from nothing, a quarter of a second after `delay`.
inline void popIn(engine::Node& node, float delay) {
    node.setScale(0);
    node.run(engine::sequence(engine::wait(delay + 0.25f), engine::scaleTo(0.2f, 1.2f), engine::scaleTo(0.1f, 1)));
}

// Waits until the page has appeared, and then attracts attention to the button by a short movement.
inline engine::Action lateWobble() {
    using engine::scaleTo;
    return engine::sequence(engine::wait(3.5f), scaleTo(0.1f, 1.1f), scaleTo(0.1f, 0.9f), scaleTo(0.1f, 1));
}

}  // namespace lobby
