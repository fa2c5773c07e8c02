#pragma once

#include <vector>

#include "engine/scene/node.h"

// A filled polygon with a border inside its edge. The points are in the coordinates of the node. The whole inside must
// be visible from the first point, because the polygon is drawn as a triangle fan.
namespace engine {

class Polygon : public Node {
public:
    Polygon(std::vector<Vec2> points, Color fill, float borderWidth, Color border);

    const std::vector<Vec2>& points() const { return points_; }
    void draw(Canvas& canvas) const override;
    std::uint64_t look() const override { return look_; }

private:
    std::vector<Vec2> points_;
    Color fill_;
    float borderWidth_;
    Color border_;
    std::uint64_t look_ = newLook();
};

}  // namespace engine
