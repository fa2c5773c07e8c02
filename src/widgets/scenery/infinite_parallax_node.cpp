/*
 * Keeps a row of pictures endless by shifting a child that has scrolled off one side by about two
 * of its own widths. The screen test uses world coordinates, while the shift changes the child's
 * stored parallax offset.
 */
#include "widgets/scenery/infinite_parallax_node.h"

#include <cmath>

#include "engine/pictures/sprite.h"
#include "engine/scene/director.h"

using namespace engine;

void InfiniteParallaxNode::updatePosition(Vec2 delta) {
    for (const auto& child : children()) {
        const float left = toWorld(child->position()).x;
        const bool isGoneLeft = delta.x < 0 && left + child->width() < -1;
        const bool isGoneRight = delta.x > 0 && left > visibleSize().width;
        if (isGoneLeft || isGoneRight) rePositionNode(*child, delta.x);
    }
}

void InfiniteParallaxNode::rePositionNode(const Node& node, float direction) {
    const float screen = visibleSize().width;
    // For a width of 1000.5 on a screen of 800, this is 200 + 800 + 1000.5 = 2000.5. Two full
    // widths would be 2001, so the pictures overlap slightly instead of leaving a gap.
    const float wrapDistance = std::trunc(node.width() - screen) + screen + node.width();
    for (const ParallaxChild& entry : parallaxChildren()) {
        if (entry.child.get() != &node) continue;
        return setOffset(node, entry.offset + Vec2{direction > 0 ? -wrapDistance : wrapDistance, 0});
    }
}

void InfiniteParallaxNode::setTextureOfChildren(const Ref<Texture>& texture, const Rect& rect) {
    if (!texture) return;
    for (const auto& child : children()) {
        auto* sprite = as<Sprite>(child);
        if (!sprite) continue;
        sprite->setTexture(texture);
        sprite->setTextureRect(rect);
    }
}
