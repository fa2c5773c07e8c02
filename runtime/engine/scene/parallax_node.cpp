#include "engine/scene/parallax_node.h"

namespace engine {

void ParallaxNode::addChild(const Ref<Node>& child, int z, Vec2 ratio, Vec2 offset) {
    if (!child) return;
    // Sets the position first, because the child may use it in onEnterStage(), which addChild() calls.
    placeChild({child, ratio, offset});
    Node::addChild(child, z);
    if (child->parent() == this) parallaxChildren_.push_back({child, ratio, offset});
}

const std::vector<ParallaxNode::ParallaxChild>& ParallaxNode::parallaxChildren() {
    std::erase_if(parallaxChildren_,
                  [this](const ParallaxChild& entry) { return !entry.child || entry.child->parent() != this; });
    return parallaxChildren_;
}

void ParallaxNode::setOffset(const Node& child, Vec2 offset) {
    for (ParallaxChild& entry : parallaxChildren_) {
        if (entry.child.get() != &child) continue;
        entry.offset = offset;
        placeChild(entry);
    }
}

void ParallaxNode::setPosition(Vec2 position) {
    Node::setPosition(position);
    for (const ParallaxChild& entry : parallaxChildren()) placeChild(entry);
}

void ParallaxNode::placeChild(const ParallaxChild& parallaxChild) {
    parallaxChild.child->setPosition(position() * parallaxChild.ratio + parallaxChild.offset - position());
}

}  // namespace engine
