/*
 * Walks the node tree once, passing transform, opacity and clip down to the children, and sorts
 * each node into the list by its global z.
 */
#include "engine/drawing/drawing.h"

#include <algorithm>

#include "engine/scene/node.h"

namespace engine {

void DrawingOrder::lay(const Node& root) {
    nodes_.clear();
    clips_.clear();
    walk(root, {}, 255, nullptr);
}

void DrawingOrder::add(const Drawn& drawn) {
    const auto isNotHigher = [z = drawn.node->globalZ()](const Drawn& other) { return other.node->globalZ() <= z; };
    // Inserts behind the last node that is not higher, so equal nodes keep the order of the walk.
    // With 0, 0, 5 in the list, another 0 goes before the 5.
    nodes_.insert(std::find_if(nodes_.rbegin(), nodes_.rend(), isNotHigher).base(), drawn);
}

void DrawingOrder::walk(const Node& node, const Transform& parentToWorld, std::uint8_t passedOpacity,
                        const Clip* clip) {
    if (!node.isVisible() && hidden_ == Hidden::Left) return;
    const Transform toWorld = parentToWorld * node.toParent();
    const Color tint =
        node.color().withAlpha(static_cast<std::uint8_t>(node.opacity())) * colors::white.withAlpha(passedOpacity);
    // Made before `clip` changes, since a node's own clip applies only to its children.
    const Drawn self{&node, toWorld, tint, clip};
    if (!node.isVisible()) return add(self);
    if (const auto shape = node.clip()) {
        const Clip inner{clip, *shape, Rect({}, node.contentSize()), toWorld, clips_.size()};
        clip = &(clips_.take() = inner);
    }
    const std::uint8_t passed = node.passesOpacity() ? tint.a : 255;
    const auto& children = node.ownChildren();
    auto child = children.begin();
    // Relies on children sorted by z.
    for (; child != children.end() && (*child)->z() < 0; ++child) walk(**child, toWorld, passed, clip);
    add(self);
    for (; child != children.end(); ++child) walk(**child, toWorld, passed, clip);
}

}  // namespace engine
