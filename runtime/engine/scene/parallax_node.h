#pragma once

#include <vector>

#include "engine/scene/node.h"

// Its children follow its position at their own pace: each appears, in the space of this node's parent, at
// position x ratio + offset, at once after either has changed.
namespace engine {

class ParallaxNode : public Node {
public:
    struct Entry {
        Weak<Node> child;
        Vec2 ratio;
        Vec2 offset;
    };

    using Node::addChild;
    void addChild(const Ref<Node>& child, int z, Vec2 ratio, Vec2 offset);
    // One for each child that is still here.
    const std::vector<Entry>& entries();
    void setOffset(const Node& child, Vec2 offset);

    void setPosition(Vec2 position) override;

private:
    void place(const Entry& entry);

    std::vector<Entry> entries_;
};

}  // namespace engine
