#pragma once

#include <deque>
#include <vector>

#include "engine/drawing/canvas.h"

// The one place that knows the order of drawing: children with z below 0, the node, its other children;
// higher global z over everything lower. Touches go through the same order backwards (input.h).
namespace engine {

class DrawingOrder {
public:
    enum class Hidden { Left, Kept };

    // Kept: hidden nodes are there too, but never what hangs below them.
    explicit DrawingOrder(const Node& root, Hidden hidden = Hidden::Left);

    const std::vector<Drawn>& nodes() const { return nodes_; }

private:
    void walk(const Node& node, const Transform& parentToWorld, std::uint8_t passedOpacity, const Clip* clip);

    Hidden hidden_;
    std::vector<Drawn> nodes_;
    std::deque<Clip> clips_;
};

// Clips live as long as this call: a canvas does its work before it returns, or copies them.
void drawTree(const Node& root, Canvas& canvas);

}  // namespace engine
