#pragma once

#include <vector>

#include "engine/scene/node.h"

// A filled polygon with a border inside its edge. The points are in the coordinates of the node. The whole inside must
// be visible from the first point, because the polygon is drawn as a triangle fan.
namespace engine {

class Polygon : public Node {
public:
    Polygon(std::vector<Vec2> points, Color fillColor, float borderWidth, Color borderColor);

    const std::vector<Vec2>& points() const { return points_; }
    void draw(Canvas& canvas) const override;
    std::uint64_t drawingRevision() const override { return revision_; }

private:
    std::vector<Vec2> points_;
    Color fillColor_;
    float borderWidth_;
    Color borderColor_;
    std::uint64_t revision_ = newDrawingRevision();
};

}  // namespace engine
