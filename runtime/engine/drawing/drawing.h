#pragma once

#include <vector>

#include "engine/drawing/canvas.h"
#include "engine/drawing/reused.h"

// Determines the drawing order of a node tree: first the children with a z below 0, then the node, then its other
// children. A node is drawn over all nodes with a lower global z. Touches are offered in the reverse order (input.h).
namespace engine {

class DrawingOrder {
public:
    // With Include, the order also contains hidden nodes, but never their children.
    enum class Hidden { Left, Kept };

    DrawingOrder() = default;
    explicit DrawingOrder(const Node& root, Hidden hidden = Hidden::Left) : hidden_(hidden) { lay(root); }

    // Computes the order again and reuses the memory of the previous order.
    void lay(const Node& root);

    const std::vector<Drawn>& nodes() const { return nodes_; }
    // A clip comes before the clips inside it.
    const Reused<Clip>& clips() const { return clips_; }

private:
    void walk(const Node& node, const Transform& parentToWorld, std::uint8_t passedOpacity, const Clip* clip);
    void add(const Drawn& drawn);

    Hidden hidden_ = Hidden::Left;
    std::vector<Drawn> nodes_;
    Reused<Clip> clips_;
};

}  // namespace engine
