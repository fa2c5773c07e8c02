/*
 * Aligns triangles to the pixels of the frame, measures them and clips them to convex polygons.
 * Aligning compares each triangle's edges in the frame with its edges in the texture. Clipping
 * cuts a polygon along one edge of the clip polygon after the other, and sideOfLine() decides with
 * a small tolerance what lies inside, both there and in isInside(). PolygonClipper holds the
 * buffers, so its results last only until they are filled again.
 */
#include "engine/drawing/pixel_geometry.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float kPixelTolerance = 0.02f;  // pixels

bool areClose(Vec2 a, Vec2 b) { return std::abs(a.x - b.x) < kPixelTolerance && std::abs(a.y - b.y) < kPixelTolerance; }

// Finds the shift that puts the texture pixels of one triangle onto frame pixels, or nothing if
// the triangle is scaled or rotated. The x and y axes are checked separately, so a mirrored
// picture passes too.
std::optional<Vec2> offsetToPixels(std::span<const PixelVertex, 3> v, float texturePixelsPerPoint) {
    const Vec2 first = v[0].texture * texturePixelsPerPoint;
    const Vec2 p1 = v[1].position - v[0].position, p2 = v[2].position - v[0].position;
    const Vec2 t1 = v[1].texture * texturePixelsPerPoint - first, t2 = v[2].texture * texturePixelsPerPoint - first;
    // Both arguments hold one axis of the triangle's two edges, not a point. The result is 1 for
    // original size, -1 for mirrored and 0 for anything else.
    const auto signOf = [](Vec2 pixels, Vec2 texels) {
        return areClose(pixels, texels) ? 1.0f : areClose(pixels, texels * -1.0f) ? -1.0f : 0.0f;
    };
    const Vec2 sign{signOf({p1.x, p2.x}, {t1.x, t2.x}), signOf({p1.y, p2.y}, {t1.y, t2.y})};
    if (sign.x == 0 || sign.y == 0) return {};
    // This is where the corner (0, 0) of the texture would lie in the frame. With a vertex at x =
    // 10.3 that shows texture pixel 4, it is 6.3, so the shift is -0.3.
    const Vec2 origin = v[0].position - sign * first;
    return Vec2{std::round(origin.x), std::round(origin.y)} - origin;
}

Vec2 positionOf(Vec2 point) { return point; }
Vec2 positionOf(const PixelVertex& vertex) { return vertex.position; }

Vec2 interpolate(Vec2 a, Vec2 b, float fraction) { return a + (b - a) * fraction; }
PixelVertex interpolate(const PixelVertex& a, const PixelVertex& b, float fraction) {
    return {interpolate(a.position, b.position, fraction), interpolate(a.texture, b.texture, fraction),
            mix(a.color, b.color, fraction)};
}

// Returns a value above 0 if the point lies to the left of the line, below 0 if it lies to the right, and 0 if it lies
// on the line or very close to it. Rounding errors may place a point slightly beside the line. Clipping there would
// leave triangles without an area, and Mesa's software renderer has failed to draw pictures with such triangles.
float sideOfLine(Vec2 from, Vec2 to, Vec2 point) {
    const Vec2 line = to - from;
    const float side = crossProduct(line, point - from);
    // The cross product is the distance from the line times the line's length. The sum of both
    // sides is at least that length and at most 1.42 times it, so points up to 0.02 to 0.03 pixels
    // away count as on the line.
    return std::abs(side) < kPixelTolerance * (std::abs(line.x) + std::abs(line.y)) ? 0 : side;
}

// Keeps the part of the polygon to the left of the line. `left` must be a different vector from
// `polygon`, as it is cleared first.
template <typename Point>
void clipToLine(Vec2 from, Vec2 to, const std::vector<Point>& polygon, std::vector<Point>& left) {
    left.clear();
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const Point& here = polygon[i];
        const Point& next = polygon[(i + 1) % polygon.size()];
        const float side = sideOfLine(from, to, positionOf(here));
        const float nextSide = sideOfLine(from, to, positionOf(next));
        if (side >= 0) left.push_back(here);
        // Adds the crossing point only if the two ends lie strictly on opposite sides. An end on
        // the line has side 0 and was added as a corner already. For sides 3 and -1 the fraction
        // is 0.75.
        if (side * nextSide < 0) left.push_back(interpolate(here, next, side / (side - nextSide)));
    }
}

template <typename Point>
void clipToPolygon(std::span<const Vec2> clipPolygon, std::vector<Point>& polygon, std::vector<Point>& scratch) {
    for (std::size_t i = 0; i < clipPolygon.size() && !polygon.empty(); ++i) {
        clipToLine(clipPolygon[i], clipPolygon[(i + 1) % clipPolygon.size()], polygon, scratch);
        polygon = scratch;
    }
    if (polygon.size() < 3) polygon.clear();  // the polygon only touches the clip polygon
}

}  // namespace

// There must be at least one vertex.
Rect boundsOf(std::span<const PixelVertex> vertices) {
    Vec2 low = vertices.front().position;
    Vec2 high = low;
    for (const auto& [position, texture, color] : vertices) {
        low = {std::min(low.x, position.x), std::min(low.y, position.y)};
        high = {std::max(high.x, position.x), std::max(high.y, position.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

float pixelsPerTexturePoint(std::span<const PixelVertex> v) {
    const float points = std::abs(crossProduct(v[1].texture - v[0].texture, v[2].texture - v[0].texture));
    const float pixels = std::abs(crossProduct(v[1].position - v[0].position, v[2].position - v[0].position));
    // Areas grow with the square of the length, hence the root: cross products of 100 in the
    // texture and 400 in the frame give 2. A triangle without an area in the texture gives 1.
    return points > 0 ? std::sqrt(pixels / points) : 1;
}

// Needs at least three vertices.
bool snapToPixels(std::span<PixelVertex> vertices, float texturePixelsPerPoint) {
    const auto offset = offsetToPixels(vertices.first<3>(), texturePixelsPerPoint);
    if (!offset) return false;
    bool areAllAligned = true;
    for (std::size_t i = 3; areAllAligned && i + 2 < vertices.size(); i += 3) {
        const auto other = offsetToPixels(vertices.subspan(i).first<3>(), texturePixelsPerPoint);
        areAllAligned = other && areClose(*other, *offset);
    }
    // All vertices move by the same offset, even if a later triangle does not fit it, so that
    // neighbouring triangles stay joined.
    for (PixelVertex& vertex : vertices) vertex.position += *offset;
    return areAllAligned;
}

bool isInside(const Rect& area, std::span<const Vec2> clipPolygon) {
    const auto corners = cornersOf(area);
    Vec2 from = clipPolygon.back();
    for (const Vec2 to : clipPolygon) {
        // The clip polygon is convex, so the whole area is inside if its four corners are. A
        // corner on an edge counts as inside.
        if (std::ranges::any_of(corners, [&](Vec2 corner) { return sideOfLine(from, to, corner) < 0; })) return false;
        from = to;
    }
    return true;
}

void PolygonClipper::clip(std::vector<Vec2>& polygon, std::span<const Vec2> clipPolygon) {
    clipToPolygon(clipPolygon, polygon, scratchPoints_);
}

// `vertices` must not be the result of an earlier call, because that memory is cleared first.
std::span<const PixelVertex> PolygonClipper::clipTriangles(std::span<const PixelVertex> vertices,
                                                           std::span<const Vec2> clipPolygon) {
    clippedVertices_.clear();
    for (std::size_t i = 0; i + 2 < vertices.size(); i += 3) {
        triangle_.assign(vertices.begin() + i, vertices.begin() + i + 3);
        clipToPolygon(clipPolygon, triangle_, scratchVertices_);
        // Splits the clipped polygon into a fan around its first corner. Five corners give the
        // triangles 0 1 2, 0 2 3 and 0 3 4; an empty polygon gives none.
        for (std::size_t corner = 2; corner < triangle_.size(); ++corner) {
            clippedVertices_.insert(clippedVertices_.end(), {triangle_[0], triangle_[corner - 1], triangle_[corner]});
        }
    }
    return clippedVertices_;
}

}  // namespace engine
