#pragma once

#include "engine/engine.h"

// A debug line for a touch that a modal node has swallowed inside its own box.
inline void logTouchOn(const engine::Node& node, const engine::Touch& touch) {
    if (!node.covers(touch.location())) return;
    const engine::Vec2 point = node.toNode(touch.location());
    engine::debugLine("sprite began... x = %f, y = %f", point.x, point.y);
}
