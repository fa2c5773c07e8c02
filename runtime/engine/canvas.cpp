#include "engine/canvas.h"

#include "engine/texture.h"

namespace engine {
namespace {

// `source` counts from the top left, `target` from the bottom left.
void quad(Canvas& canvas, const Texture* texture, const Rect& target, const Rect& source, Color color) {
    const Vertex bottomLeft{{target.x, target.y}, {source.x, source.top()}, color};
    const Vertex bottomRight{{target.right(), target.y}, {source.right(), source.top()}, color};
    const Vertex topLeft{{target.x, target.top()}, {source.x, source.y}, color};
    const Vertex topRight{{target.right(), target.top()}, {source.right(), source.y}, color};
    const Vertex vertices[] = {bottomLeft, bottomRight, topLeft, topLeft, bottomRight, topRight};
    canvas.triangles(texture, vertices);
}

}  // namespace

void Canvas::picture(const Texture& texture, const Rect& target, const Rect& source, Color color) {
    quad(*this, &texture, target, source, color);
}

void Canvas::fill(const Rect& target, Color color) { quad(*this, nullptr, target, {}, color); }

}  // namespace engine
