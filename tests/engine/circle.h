#pragma once

#include <cmath>

#include "engine/pictures/polygon.h"

namespace engine {

// As the round pictures of players are cut: more than one turn, and nothing but the border is opaque.
inline Ref<Polygon> circle(float radius) {
    std::vector<Vec2> points;
    for (int i = 0; i < 200; ++i) {
        const float angle = 0.05f * static_cast<float>(i);
        points.push_back({radius * std::cos(angle), radius * std::sin(angle)});
    }
    return create<Polygon>(points, Color{0, 0, 0, 0}, 2, colors::white);
}

}  // namespace engine
