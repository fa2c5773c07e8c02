#pragma once

#include "widgets/kit.h"

// Animations of the lobby's buttons.
namespace lobby {

// Waits for `delaySeconds` and another quarter of a second, and then lets the node grow from nothing to its full size.
inline void popIn(engine::Node& node, float delaySeconds) {
    node.setScale(0);
    node.run(
        engine::sequence(engine::wait(delaySeconds + 0.25f), engine::scaleTo(0.2f, 1.2f), engine::scaleTo(0.1f, 1)));
}

// Returns an action that attracts attention to a button. After 3.5 seconds, the button briefly grows and shrinks, and
// then has its normal size.
inline engine::Action delayedWobble() {
    using engine::scaleTo;
    return engine::sequence(engine::wait(3.5f), scaleTo(0.1f, 1.1f), scaleTo(0.1f, 0.9f), scaleTo(0.1f, 1));
}

}  // namespace lobby
