#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/core/color.h"
#include "engine/core/geometry.h"

// Geometry in pixels of the frame, for example to align triangles to the pixels or to clip them to a polygon.
namespace engine {

struct PixelVertex {
    Vec2 position;  // in pixels of the frame, from its bottom left
    Vec2 texture;   // see Vertex::texture
    Color color;    // already multiplied by its alpha
};

Rect boundsOf(std::span<const PixelVertex> vertices);

// Returns the factor that converts lengths from points of the texture to pixels of the frame, measured at the first
// triangle.
float pixelsPerTexturePoint(std::span<const PixelVertex> vertices);

// Moves the triangles so that the texture pixels of the first triangle lie exactly on pixels of the frame. This keeps
// letters and pictures crisp if they are drawn in their original size. If the first triangle is scaled or rotated,
// nothing is moved. Returns true if all triangles are aligned afterwards, which is not the case for a stretched
// nine-slice.
bool snapToPixels(std::span<PixelVertex> vertices, float texturePixelsPerPoint);

// `clipPolygon` must be convex and counterclockwise.
bool isInside(const Rect& area, std::span<const Vec2> clipPolygon);

// Clips polygons and triangles. Reuses its memory in the next call.
class PolygonClipper {
public:
    void clip(std::vector<Vec2>& polygon, std::span<const Vec2> clipPolygon);
    // The result is valid until the next call.
    std::span<const PixelVertex> clipTriangles(std::span<const PixelVertex> vertices,
                                               std::span<const Vec2> clipPolygon);

private:
    std::vector<Vec2> scratchPoints_;
    std::vector<PixelVertex> triangle_, scratchVertices_, clippedVertices_;
};

}  // namespace engine
