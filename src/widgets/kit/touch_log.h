#pragma once

#include "engine/engine.h"

// Writes a debug line with the position of a touch. Does nothing if the touch is outside the node.
inline void logTouchOn(const engine::Node& node, const engine::Touch& touch) {
    if (!node.containsPoint(touch.location())) return;
    const engine::Vec2 point = node.toNode(touch.location());
    engine::writeDebugLog("sprite began... x = %f, y = %f", point.x, point.y);
}
