#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/core/color.h"
#include "engine/core/geometry.h"

// Triangles once they have arrived in the pixels of the frame: how they lie on them, and cutting them to a window.
namespace engine {

struct PixelVertex {
    Vec2 position;  // in pixels of the frame from its bottom left
    Vec2 texture;   // as in Vertex
    Color color;    // multiplied by its alpha
};

Rect boundsOf(std::span<const PixelVertex> vertices);

// How many pixels of the frame one point of the texture takes; the first triangle speaks for all.
float pixelsPerTexturePoint(std::span<const PixelVertex> vertices);

// Moves the triangles to where the pixels of the first one's texture fall on pixels of the frame, so that letters and
// pictures in their own size stay crisp. True when that holds for all: a nine-slice has corners in their own size, and
// the rest stretched. What is scaled or turned stays where it is.
bool snapToPixels(std::span<PixelVertex> vertices, float texturePixelsPerPoint);

// A window is a convex polygon, counterclockwise.
bool isInside(const Rect& area, std::span<const Vec2> window);

// Keeps its room from one cut to the next.
class Cutter {
public:
    void cut(std::vector<Vec2>& polygon, std::span<const Vec2> window);
    // Good until the next call.
    std::span<const PixelVertex> cutTriangles(std::span<const PixelVertex> vertices, std::span<const Vec2> window);

private:
    std::vector<Vec2> sparePoints_;
    std::vector<PixelVertex> triangle_, spareVertices_, kept_;
};

}  // namespace engine
