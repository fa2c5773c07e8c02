/*
 * Approximates a circle by a polygon, which serves as the shape for clipping nodes.
 */
#include "widgets/pictures/mask.h"

#include <cmath>
#include <numbers>

#include "engine/pictures/polygon.h"
#include "engine/scene/director.h"

using namespace engine;

Ref<Node> Mask::makeCircle(float radius) {
    constexpr float kStep = 0.05f;
    std::vector<Vec2> outline;
    // The angles 0, 0.05 and so on up to 6.25 stay below 2 * pi, about 6.283, which makes 126
    // points whatever the radius is. A large circle therefore has longer edges.
    for (float angle = 0; angle < 2 * std::numbers::pi_v<float>; angle += kStep) {
        outline.push_back({radius * std::cos(angle), radius * std::sin(angle)});
    }
    return create<Polygon>(std::move(outline), Color{0, 0, 0, 0}, 2, colors::white);
}

Mask* Mask::getInstance() {
    static Mask instance;
    return &instance;
}

Ref<ClippingNode> Mask::getCircularMask(int radius) const {
    auto mask = create<ClippingNode>(makeCircle(static_cast<float>(radius)));
    mask->setAnchor({0.5f, 0.5f});
    mask->setPosition(visibleSize().at(0.5f, 0.5f));
    return mask;
}
