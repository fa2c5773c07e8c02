#pragma once

#include <cmath>

#include "engine/pictures/polygon.h"

namespace engine {

// Makes the outline that clips the round pictures of players. Its points go around the circle more than once, and only
// its border is opaque.
inline Ref<Polygon> makeCircle(float radius) {
    std::vector<Vec2> points;
    for (int i = 0; i < 200; ++i) {
        const float angle = 0.05f * static_cast<float>(i);
        points.push_back({radius * std::cos(angle), radius * std::sin(angle)});
    }
    return create<Polygon>(points, Color{0, 0, 0, 0}, 2, colors::white);
}

}  // namespace engine
