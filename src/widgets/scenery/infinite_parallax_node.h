#pragma once

#include "engine/pictures/texture.h"
#include "engine/scene/parallax_node.h"

// A parallax node whose children come back on one side when they have left on the other. They are added in pairs,
// side by side; the owner moves the node and then calls `updatePosition`.
class InfiniteParallaxNode : public engine::ParallaxNode {
public:
    static engine::Ref<InfiniteParallaxNode> create() { return engine::create<InfiniteParallaxNode>(); }

    // Only the sign of `delta.x` counts.
    void updatePosition(engine::Vec2 delta);
    void rePositionNode(const engine::Node& node, float direction);

    // Of those that are sprites; null changes nothing.
    void setTextureOfChildren(const engine::Ref<engine::Texture>& texture, const engine::Rect& rect);
};
