/*
 * Flattens the visible part of a node tree into a list of items, each with its final transform,
 * tint and clip.
 */
#include "engine/drawing/drawing_order.h"

#include <algorithm>

#include "engine/scene/node.h"

namespace engine {

void DrawingOrder::build(const Node& root) {
    items_.clear();
    clips_.clear();
    addSubtree(root, {}, 255, nullptr);
}

void DrawingOrder::add(const DrawItem& item) {
    // Searches from the back, where most items belong if few nodes set a global z. If all items
    // are higher, base() is the beginning of the list.
    const auto isNotHigher = [z = item.node->globalZ()](const DrawItem& other) { return other.node->globalZ() <= z; };
    items_.insert(std::find_if(items_.rbegin(), items_.rend(), isNotHigher).base(), item);
}

void DrawingOrder::addSubtree(const Node& node, const Transform& parentToWorld, std::uint8_t inheritedOpacity,
                              const Clip* clip) {
    if (!node.isVisible()) return;
    const Transform toWorld = parentToWorld * node.toParent();
    const Color tint =
        node.color().withAlpha(static_cast<std::uint8_t>(node.opacity())) * colors::white.withAlpha(inheritedOpacity);
    const DrawItem self{&node, toWorld, tint, clip};
    if (const auto shape = node.clipShape()) {
        const Clip inner{clip, *shape, Rect({}, node.contentSize()), toWorld, clips_.size()};
        // Items and inner clips keep this pointer, so clips_ must not move its elements while it
        // grows.
        clip = &(clips_.append() = inner);
    }
    // If opacity is not passed on, the children start again at 255.
    const std::uint8_t passed = node.opacityAffectsChildren() ? tint.a : 255;
    const auto& children = node.directChildren();
    auto child = children.begin();
    for (; child != children.end() && (*child)->z() < 0; ++child) addSubtree(**child, toWorld, passed, clip);
    add(self);
    for (; child != children.end(); ++child) addSubtree(**child, toWorld, passed, clip);
}

}  // namespace engine
