/*
 * Turns rectangles into two triangles each and hands them to triangles, with a texture for
 * pictures and a null texture for plain fills.
 */
#include "engine/canvas.h"

namespace engine {

std::array<Vertex, 6> quad(const Rect& target, const Rect& source, Color color) {
    // Target y grows upwards but source y grows downwards, so the bottom corners take
    // source.top(), the larger y.
    const Vertex bottomLeft{{target.x, target.y}, {source.x, source.top()}, color};
    const Vertex bottomRight{{target.right(), target.y}, {source.right(), source.top()}, color};
    const Vertex topLeft{{target.x, target.top()}, {source.x, source.y}, color};
    const Vertex topRight{{target.right(), target.top()}, {source.right(), source.y}, color};
    return {bottomLeft, bottomRight, topLeft, topLeft, bottomRight, topRight};
}

void Canvas::picture(const Texture& texture, const Rect& target, const Rect& source, Color color) {
    triangles(&texture, quad(target, source, color));
}

void Canvas::fill(const Rect& target, Color color) { triangles(nullptr, quad(target, {}, color)); }

}  // namespace engine
