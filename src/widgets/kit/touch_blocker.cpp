/*
 * Covers a node with a child whose listener asks a callback at the start of each touch whether to
 * block it.
 */
#include "widgets/kit/touch_blocker.h"

#include <limits>

#include "widgets/kit/touches.h"

using namespace engine;

TouchBlocker::TouchBlocker(std::function<bool()> isBlocking) : isBlocking_(std::move(isBlocking)) {
    swallowTouches(*this)->began = [this](Touch&) { return isBlocking_(); };
}

void TouchBlocker::addTo(Node& node, std::function<bool()> isBlocking) {
    node.addChild(create<TouchBlocker>(std::move(isBlocking)), std::numeric_limits<int>::max());
}

ActionHandle TouchBlocker::blockFirstTaps(Node& node) {
    const ActionHandle timer = node.run(wait(kIgnoreTapsSeconds));
    // The blocker remains in the node after the wait; touches pass because the callback then
    // returns false.
    addTo(node, [timer] { return timer.isRunning(); });
    return timer;
}
