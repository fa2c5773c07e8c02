/*
 * Builds reusable animations by combining simple engine actions.
 */
#include "widgets/kit/motions.h"

using namespace engine;

namespace {
Action hop(float height, float seconds) {
    return sequence(moveBy(seconds, {0, height}), moveBy(seconds, {0, -height}));
}
}  // namespace

// The hops take 0.4 + 0.3 + 0.3 = 1 s, so a repeated bounce has a period of 4 s.
Action bounce() { return sequence(hop(30, 0.2f), hop(15, 0.15f), hop(15, 0.15f), wait(3)); }

// Ends at scale 1, even if the node had another scale before.
Action pulse() { return sequence(scaleTo(0.1f, 0.9f), scaleTo(0.1f, 1)); }

Action removeAfter(Node& node, Action action) {
    return sequence(std::move(action), call([&node] { node.removeFromParent(); }));
}

Ref<Sprite> makeSpinner() {
    auto spinner = Sprite::fromFile("loadingicon.png");
    spinner->run(repeatForever(rotateBy(1, 360)));
    return spinner;
}
