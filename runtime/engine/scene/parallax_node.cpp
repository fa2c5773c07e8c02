#include "engine/scene/parallax_node.h"

namespace engine {

void ParallaxNode::addChild(const Ref<Node>& child, int z, Vec2 ratio, Vec2 offset) {
    if (!child) return;
    // Sets the position first, because the child may use it in enterStage(), which addChild() calls.
    place({child, ratio, offset});
    Node::addChild(child, z);
    if (child->parent() == this) entries_.push_back({child, ratio, offset});
}

const std::vector<ParallaxNode::Entry>& ParallaxNode::entries() {
    std::erase_if(entries_, [this](const Entry& entry) { return !entry.child || entry.child->parent() != this; });
    return entries_;
}

void ParallaxNode::setOffset(const Node& child, Vec2 offset) {
    for (Entry& entry : entries_) {
        if (entry.child.get() != &child) continue;
        entry.offset = offset;
        place(entry);
    }
}

void ParallaxNode::setPosition(Vec2 position) {
    Node::setPosition(position);
    for (const Entry& entry : entries()) place(entry);
}

void ParallaxNode::place(const Entry& entry) {
    entry.child->setPosition(position() * entry.ratio + entry.offset - position());
}

}  // namespace engine
