#pragma once

#include <vector>

#include "engine/drawing/canvas.h"
#include "engine/drawing/recycling_list.h"

// Determines the drawing order of a node tree: first the children with a z below 0, then the node, then its other
// children. A node is drawn over all nodes with a lower global z. Touches are offered in the reverse order (input.h).
namespace engine {

class DrawingOrder {
public:
    DrawingOrder() = default;
    explicit DrawingOrder(const Node& root) { build(root); }

    // Computes the order again and reuses the memory of the previous order.
    void build(const Node& root);

    const std::vector<DrawItem>& items() const { return items_; }
    // A clip comes before the clips inside it.
    const RecyclingList<Clip>& clips() const { return clips_; }

private:
    void addSubtree(const Node& node, const Transform& parentToWorld, std::uint8_t inheritedOpacity, const Clip* clip);
    void add(const DrawItem& item);

    std::vector<DrawItem> items_;
    RecyclingList<Clip> clips_;
};

}  // namespace engine
