/*
 * Builds the triangles for rectangles, pictures and polygons and passes them to drawTriangles().
 * Unrotated rectangles become plain quads. Everything else goes through outline_, which takes
 * distances in pixels but returns points in the node's space, and gets a ring of triangles whose
 * cover fades to 0. The shapes share one vertex list, so each must be handed over before the next
 * is started.
 */
#include "engine/drawing/canvas.h"

#include <cmath>

#include "engine/pictures/texture.h"

namespace engine {
namespace {

// Half the width of a smooth edge, in pixels. The edge fades from half a pixel inside the outline to half a pixel
// outside.
constexpr float kHalfPixel = 0.5f;

using Vertices = std::vector<Vertex>;

struct Edge {
    float outwards;  // how far the edge lies outside the outline, in pixels
    float cover;
};

// Adds two triangles per side of the outline. The last side asks for the point at size(), which
// has to be the first corner again for the ring to close.
void addRing(Vertices& vertices, const Outline& outline, Edge inner, Edge outer, Color color) {
    for (std::size_t i = 0; i < outline.size(); ++i) {
        const Vertex here{outline.at(i, inner.outwards), {}, color, inner.cover};
        const Vertex next{outline.at(i + 1, inner.outwards), {}, color, inner.cover};
        const Vertex outside{outline.at(i, outer.outwards), {}, color, outer.cover};
        const Vertex nextOutside{outline.at(i + 1, outer.outwards), {}, color, outer.cover};
        vertices.insert(vertices.end(), {here, outside, next, next, outside, nextOutside});
    }
}

void addFilled(Vertices& vertices, const Outline& outline, Color color, float outwards = 0) {
    // A fan around corner 0: five corners give the triangles 0 1 2, 0 2 3 and 0 3 4.
    for (std::size_t i = 2; i < outline.size(); ++i) {
        for (const std::size_t corner : {std::size_t{0}, i - 1, i}) {
            vertices.push_back({outline.at(corner, outwards - kHalfPixel), {}, color});
        }
    }
    addRing(vertices, outline, {outwards - kHalfPixel, 1}, {outwards + kHalfPixel, 0}, color);
}

}  // namespace

// The y axis points up in the target but down in the texture, so the bottom corners take
// source.top(), the larger y.
std::array<Vertex, 6> makeQuad(const Rect& target, const Rect& source, Color color) {
    const Vertex bottomLeft{{target.x, target.y}, {source.x, source.top()}, color};
    const Vertex bottomRight{{target.right(), target.y}, {source.right(), source.top()}, color};
    const Vertex topLeft{{target.x, target.top()}, {source.x, source.y}, color};
    const Vertex topRight{{target.right(), target.top()}, {source.right(), source.y}, color};
    return {bottomLeft, bottomRight, topLeft, topLeft, bottomRight, topRight};
}

void Canvas::drawPicture(const Texture& texture, const Rect& target, const Rect& source, Color color) {
    if (!isRotated()) return drawTriangles(&texture, makeQuad(target, source, color));
    drawPicturePart(texture, target, source, color, cornersOf(target));
}

void Canvas::fillRect(const Rect& target, Color color) {
    if (!isRotated()) return drawTriangles(nullptr, makeQuad(target, {}, color));
    drawPolygon(cornersOf(target), color);
}

std::vector<Vertex>& Canvas::scratchVertices() {
    vertices_.clear();
    return vertices_;
}

void Canvas::drawPolygon(std::span<const Vec2> points, Color fill, float borderWidth, Color border) {
    const Transform transform = toPixels();
    outline_.set(points, transform);
    Vertices& vertices = scratchVertices();
    // The border lies inside the outline, so the fill alone already covers the whole shape.
    if (borderWidth <= 0 || currentItem_.isShapeOnly) {
        addFilled(vertices, outline_, fill);
        return drawTriangles(nullptr, vertices);
    }
    // The root of the area scale is a mean of both directions: a node scaled by 2 and 8 gives 4
    // pixels per point.
    const float pixels = borderWidth * std::sqrt(std::abs(transform.a * transform.d - transform.b * transform.c));
    // Below 1 pixel, the inner fade would end outside the start of the outer fade, and the middle
    // ring would turn inside out.
    const float inwards = std::max(pixels, 1.0f);
    // The fill ends under the border. Otherwise its colour would be visible through the smooth outer edge of the
    // border.
    addFilled(vertices, outline_, fill, -inwards / 2);
    // With a border of 4 pixels, the cover rises from -4.5 to -3.5, stays at 1 until -0.5 and
    // falls to 0 at 0.5.
    addRing(vertices, outline_, {-inwards - kHalfPixel, 0}, {-inwards + kHalfPixel, 1}, border);
    addRing(vertices, outline_, {-inwards + kHalfPixel, 1}, {-kHalfPixel, 1}, border);
    addRing(vertices, outline_, {-kHalfPixel, 1}, {kHalfPixel, 0}, border);
    drawTriangles(nullptr, vertices);
}

void Canvas::drawPicturePart(const Texture& texture, const Rect& target, const Rect& source, Color color,
                             std::span<const Vec2> outline) {
    // The width and height are divisors below.
    if (target.width == 0 || target.height == 0) return;
    outline_.set(outline, toPixels());
    Vertices& vertices = scratchVertices();
    addFilled(vertices, outline_, color);
    for (Vertex& vertex : vertices) {
        // Maps the position in the target to the same share of the source. With a target from 0 to
        // 100 and a source from 20 to 70, x = 50 gives 45.
        vertex.texture = {source.x + (vertex.position.x - target.x) / target.width * source.width,
                          source.top() - (vertex.position.y - target.y) / target.height * source.height};
    }
    drawTriangles(&texture, vertices);
}

Size Canvas::pixelSize() const {
    const Transform transform = toPixels();
    // Measures the length of each transformed axis, so a rotation does not change the result.
    return {1 / std::hypot(transform.a, transform.b), 1 / std::hypot(transform.c, transform.d)};
}

Transform Canvas::toPixels() const {
    const float scale = pixelsPerPoint();
    // The node's own transform is applied first, then the scale to pixels.
    return Transform{scale, 0, 0, scale, 0, 0} * currentItem_.toWorld;
}

}  // namespace engine
