/*
 * Draws a filled polygon with a border, multiplying both colours by the canvas tint at each draw
 * so that the stored colours stay unchanged.
 */
#include "engine/pictures/polygon.h"

#include "engine/drawing/canvas.h"

namespace engine {

Polygon::Polygon(std::vector<Vec2> points, Color fillColor, float borderWidth, Color borderColor)
    : points_(std::move(points)), fillColor_(fillColor), borderWidth_(borderWidth), borderColor_(borderColor) {}

void Polygon::draw(Canvas& canvas) const {
    canvas.drawPolygon(points_, fillColor_ * canvas.tint(), borderWidth_, borderColor_ * canvas.tint());
}

}  // namespace engine
