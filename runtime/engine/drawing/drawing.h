#pragma once

#include <vector>

#include "engine/drawing/canvas.h"
#include "engine/drawing/reused.h"

// The one place that knows the order of drawing: children with z below 0, the node, its other children;
// higher global z over everything lower. Touches go through the same order backwards (input.h).
namespace engine {

class DrawingOrder {
public:
    // Kept: hidden nodes are there too, but never what hangs below them.
    enum class Hidden { Left, Kept };

    DrawingOrder() = default;
    explicit DrawingOrder(const Node& root, Hidden hidden = Hidden::Left) : hidden_(hidden) { lay(root); }

    // Anew, in the room of the last time.
    void lay(const Node& root);

    const std::vector<Drawn>& nodes() const { return nodes_; }
    // Outer ones before those inside them.
    const Reused<Clip>& clips() const { return clips_; }

private:
    void walk(const Node& node, const Transform& parentToWorld, std::uint8_t passedOpacity, const Clip* clip);
    void add(const Drawn& drawn);

    Hidden hidden_ = Hidden::Left;
    std::vector<Drawn> nodes_;
    Reused<Clip> clips_;
};

}  // namespace engine
