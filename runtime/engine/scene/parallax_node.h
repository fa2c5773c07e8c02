#pragma once

#include <vector>

#include "engine/scene/node.h"

// Moves its children at different speeds. A child that was added with a ratio appears at `position * ratio + offset` in
// the coordinate space of this node's parent. `position` is the position of this node. setPosition() and setOffset()
// move the children immediately.
namespace engine {

class ParallaxNode : public Node {
public:
    struct ParallaxChild {
        Weak<Node> child;
        Vec2 ratio;
        Vec2 offset;
    };

    using Node::addChild;
    void addChild(const Ref<Node>& child, int z, Vec2 ratio, Vec2 offset);
    // Returns the children that were added with a ratio and still belong to this node.
    const std::vector<ParallaxChild>& parallaxChildren();
    void setOffset(const Node& child, Vec2 offset);

    void setPosition(Vec2 position) override;

private:
    void placeChild(const ParallaxChild& parallaxChild);

    std::vector<ParallaxChild> parallaxChildren_;
};

}  // namespace engine
