#include "engine/drawing/drawing.h"

#include <algorithm>

#include "engine/scene/node.h"

namespace engine {

DrawingOrder::DrawingOrder(const Node& root, Hidden hidden) : hidden_(hidden) {
    walk(root, {}, 255, nullptr);
    const auto isLifted = [](const Drawn& drawn) { return drawn.node->globalZ() != 0; };
    if (std::any_of(nodes_.begin(), nodes_.end(), isLifted)) {
        std::stable_sort(nodes_.begin(), nodes_.end(),
                         [](const Drawn& a, const Drawn& b) { return a.node->globalZ() < b.node->globalZ(); });
    }
}

void DrawingOrder::walk(const Node& node, const Transform& parentToWorld, std::uint8_t passedOpacity,
                        const Clip* clip) {
    if (!node.isVisible() && hidden_ == Hidden::Left) return;
    const Transform toWorld = parentToWorld * node.toParent();
    const Color tint =
        node.color().withAlpha(static_cast<std::uint8_t>(node.opacity())) * colors::white.withAlpha(passedOpacity);
    const Drawn self{&node, toWorld, tint, clip};
    if (!node.isVisible()) {
        nodes_.push_back(self);
        return;
    }
    if (const auto shape = node.clip()) {
        clip = &clips_.emplace_back(Clip{clip, *shape, Rect({}, node.contentSize()), toWorld});
    }
    const std::uint8_t passed = node.passesOpacity() ? tint.a : 255;
    const auto& children = node.ownChildren();
    auto child = children.begin();
    for (; child != children.end() && (*child)->z() < 0; ++child) walk(**child, toWorld, passed, clip);
    nodes_.push_back(self);
    for (; child != children.end(); ++child) walk(**child, toWorld, passed, clip);
}

void drawTree(const Node& root, Canvas& canvas) {
    const DrawingOrder order(root);
    for (const Drawn& drawn : order.nodes()) {
        canvas.begin(drawn);
        drawn.node->draw(canvas);
    }
}

}  // namespace engine
