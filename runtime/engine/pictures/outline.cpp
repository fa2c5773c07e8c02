/*
 * Gives each corner of a closed polygon an offset that moves it outwards by one pixel, stored in
 * the polygon's own coordinates. The constructor works in pixels and converts back, and at()
 * scales the offset.
 */
#include "engine/pictures/outline.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

float cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

// To the right of the way from one point to the other.
Vec2 normal(Vec2 from, Vec2 to) {
    const Vec2 way = to - from;
    const float length = std::hypot(way.x, way.y);
    return {way.y / length, -way.x / length};
}

}  // namespace

Outline::Outline(std::span<const Vec2> points, const Transform& toPixels) {
    const float scale = toPixels.a * toPixels.d - toPixels.b * toPixels.c;
    // Such a transform has no inverse, so the outline stays empty.
    if (scale == 0) return;
    const auto areNear = [](Vec2 a, Vec2 b) { return std::hypot(a.x - b.x, a.y - b.y) < 0.01f; };
    std::vector<Vec2> pixels;
    for (const Vec2 point : points) {
        const Vec2 pixel = toPixels(point);
        // Two equal neighbours would make normal() divide by zero.
        if (!pixels.empty() && areNear(pixels.back(), pixel)) continue;
        pixels.push_back(pixel);
        corners_.push_back({point, {}});
    }
    while (pixels.size() > 1 && areNear(pixels.back(), pixels.front())) {
        pixels.pop_back();
        corners_.pop_back();
    }
    const std::size_t count = pixels.size();
    if (count < 3) {
        corners_.clear();
        return;
    }

    float area = 0;
    // Adds up twice the signed area. It is negative for clockwise points, whose right-hand normals
    // point inwards and must be turned round.
    for (std::size_t i = 0; i < count; ++i) area += cross(pixels[i] - pixels[0], pixels[(i + 1) % count] - pixels[0]);
    const float side = area < 0 ? -1 : 1;
    for (std::size_t i = 0; i < count; ++i) {
        const Vec2 before = normal(pixels[(i + count - 1) % count], pixels[i]);
        const Vec2 after = normal(pixels[i], pixels[(i + 1) % count]);
        // Sharp corners are cut short.
        const float spread = std::max(0.25f, 1 + before.x * after.x + before.y * after.y);
        // At a right angle the normals (0, -1) and (1, 0) give spread 1 and offset (1, -1), which
        // moves both edges by one pixel.
        const Vec2 outwards = (before + after) * (side / spread);
        // Applies the inverse of the transform without its translation.
        corners_[i].outwards = {(toPixels.d * outwards.x - toPixels.c * outwards.y) / scale,
                                (toPixels.a * outwards.y - toPixels.b * outwards.x) / scale};
    }
}

Vec2 Outline::at(std::size_t corner, float pixelsOutwards) const {
    // The index wraps round, so corner `count` is the first again; the outline must not be empty.
    const auto& [point, outwards] = corners_[corner % corners_.size()];
    return point + outwards * pixelsOutwards;
}

}  // namespace engine
