#include "engine/pictures/polygon.h"

#include "engine/drawing/canvas.h"

namespace engine {

Polygon::Polygon(std::vector<Vec2> points, Color fill, float borderWidth, Color border)
    : points_(std::move(points)), fill_(fill), borderWidth_(borderWidth), border_(border) {}

void Polygon::draw(Canvas& canvas) const {
    canvas.polygon(points_, fill_ * canvas.tint(), borderWidth_, border_ * canvas.tint());
}

}  // namespace engine
