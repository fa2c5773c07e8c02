/*
 * Fills layers with the canvas tint, either flat or blended with a gradient. The gradient is
 * computed at the four corners and drawn as two triangles without a texture.
 */
#include "engine/scene/color_layer.h"

#include <cmath>

#include "engine/drawing/canvas.h"

namespace engine {

ColorLayer::ColorLayer(Color color) {
    // The alpha goes into the opacity alone; keeping it in the colour too would store it twice.
    setColor(color.withAlpha(255));
    setOpacity(color.a);
}

ColorLayer::ColorLayer(Color color, Size size) : ColorLayer(color) { setContentSize(size); }

void ColorLayer::draw(Canvas& canvas) const { canvas.fillRect(Rect({}, contentSize()), canvas.tint()); }

GradientLayer::GradientLayer(Color start, Color end, Vec2 direction)
    : startColor_(start), endColor_(end), direction_(direction) {}

void GradientLayer::draw(Canvas& canvas) const {
    const Size size = contentSize();
    // Measures the layer along `direction_`, so that the gradient begins exactly at one corner or edge and ends at the
    // opposite one.
    const float reach = std::abs(direction_.x) * size.width + std::abs(direction_.y) * size.height;
    const auto corner = [&](float across, float up) -> Vertex {
        const Vec2 fromMiddle = size.at(across - 0.5f, up - 0.5f) * direction_;
        // Example: with direction (0, -1) and a height of 200, reach is 200. The bottom corners
        // give 100 / 200 + 0.5 = 1, the end colour, and the top corners give 0. A reach of 0 gives
        // the start colour everywhere.
        const float way = reach > 0 ? (fromMiddle.x + fromMiddle.y) / reach + 0.5f : 0;
        return {size.at(across, up), {}, mix(startColor_, endColor_, way) * canvas.tint()};
    };
    const Vertex vertices[] = {corner(0, 0), corner(1, 0), corner(0, 1), corner(0, 1), corner(1, 0), corner(1, 1)};
    canvas.drawTriangles(nullptr, vertices);
}

}  // namespace engine
