#pragma once

#include "engine/pictures/texture.h"
#include "engine/scene/parallax_node.h"

// A parallax node that scrolls without end: a child that leaves the screen on one side reappears on the other side. Add
// two equally wide children side by side, so that one child fills the screen when the other has left it. The owner
// moves the node and then calls `updatePosition`.
class InfiniteParallaxNode : public engine::ParallaxNode {
public:
    static engine::Ref<InfiniteParallaxNode> create() { return engine::create<InfiniteParallaxNode>(); }

    // Moves each child that has left the screen to the other side. Uses only the sign of `delta.x`.
    void updatePosition(engine::Vec2 delta);
    void rePositionNode(const engine::Node& node, float direction);

    // Sets the texture of all children that are sprites. Does nothing if `texture` is null.
    void setTextureOfChildren(const engine::Ref<engine::Texture>& texture, const engine::Rect& rect);
};
