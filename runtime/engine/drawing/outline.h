#pragma once

#include <span>
#include <vector>

#include "engine/core/geometry.h"

// A closed outline that can be moved outwards by a number of pixels, whatever the scale of the node. Shapes use it to
// get smooth edges, where the outermost pixel fades out.
namespace engine {

class Outline {
public:
    // `toPixels` converts the points to pixels of the frame.
    void set(std::span<const Vec2> points, const Transform& toPixels);

    std::size_t size() const { return corners_.size(); }
    // Returns the position of the corner after all edges have moved outwards by this number of pixels. The position is
    // in the coordinate space of the original points.
    Vec2 at(std::size_t corner, float pixelsOutwards) const;

private:
    struct Corner {
        Vec2 point;
        Vec2 pixelPosition;
        Vec2 outwardOffset;  // of the point, if all edges move outwards by one pixel
    };
    void setDistinctCorners(std::span<const Vec2> points, const Transform& toPixels);

    std::vector<Corner> corners_;
};

}  // namespace engine
