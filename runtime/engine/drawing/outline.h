#pragma once

#include <span>
#include <vector>

#include "engine/core/geometry.h"

// A closed outline that can be moved outwards by pixels, whatever the scale of the node, to give shapes smooth
// edges: the outermost pixel fades out.
namespace engine {

class Outline {
public:
    // `toPixels` leads from the points' space to the pixels of the frame.
    void set(std::span<const Vec2> points, const Transform& toPixels);

    std::size_t size() const { return corners_.size(); }
    // In the points' space.
    Vec2 at(std::size_t corner, float pixelsOutwards) const;

private:
    struct Corner {
        Vec2 point;
        Vec2 pixel;
        Vec2 outwards;  // by one pixel
    };
    void takeDistinct(std::span<const Vec2> points, const Transform& toPixels);

    std::vector<Corner> corners_;
};

}  // namespace engine
