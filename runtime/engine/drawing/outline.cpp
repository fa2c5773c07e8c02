/*
 * Computes for each corner of a closed outline how far it moves when all edges move outwards by
 * one pixel. set() measures in frame pixels but stores the offsets in the space of the points, so
 * that at() only has to scale and add them.
 */
#include "engine/drawing/outline.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

// Returns the unit vector that points to the right when going from `from` to `to`.
Vec2 normal(Vec2 from, Vec2 to) {
    const Vec2 direction = to - from;
    const float length = std::hypot(direction.x, direction.y);
    return {direction.y / length, -direction.x / length};
}

}  // namespace

void Outline::setDistinctCorners(std::span<const Vec2> points, const Transform& toPixels) {
    const auto areNear = [](Vec2 a, Vec2 b) { return std::hypot(a.x - b.x, a.y - b.y) < 0.01f; };
    corners_.clear();
    for (const Vec2 point : points) {
        const Vec2 pixel = toPixels(point);
        if (corners_.empty() || !areNear(corners_.back().pixelPosition, pixel)) corners_.push_back({point, pixel, {}});
    }
    // The outline is closed, so a last corner that repeats the first is dropped too. normal()
    // would otherwise divide by a length of 0.
    while (corners_.size() > 1 && areNear(corners_.back().pixelPosition, corners_.front().pixelPosition))
        corners_.pop_back();
}

void Outline::set(std::span<const Vec2> points, const Transform& toPixels) {
    setDistinctCorners(points, toPixels);
    const float scale = toPixels.a * toPixels.d - toPixels.b * toPixels.c;
    const std::size_t count = corners_.size();
    // Such an outline has no area or cannot be converted back from pixels. It ends up with size()
    // 0, and at() must not be called then.
    if (scale == 0 || count < 3) return corners_.clear();

    const auto pixel = [&](std::size_t corner) { return corners_[corner % count].pixelPosition; };
    float area = 0;
    for (std::size_t i = 0; i < count; ++i) area += crossProduct(pixel(i) - pixel(0), pixel(i + 1) - pixel(0));
    // The normals point to the right, which is outwards only if the corners run counterclockwise.
    const float side = area < 0 ? -1 : 1;
    for (std::size_t i = 0; i < count; ++i) {
        const Vec2 before = normal(pixel(i + count - 1), pixel(i));
        const Vec2 after = normal(pixel(i), pixel(i + 1));
        // The lower limit of 0.25 keeps sharp corners from reaching too far out.
        const float spread = std::max(0.25f, 1 + before.x * after.x + before.y * after.y);
        // At a right angle the normals (1, 0) and (0, 1) give a spread of 1 and the offset (1, 1),
        // which moves both edges by one pixel.
        const Vec2 outwards = (before + after) * (side / spread);
        // Applies the inverse of `toPixels` without its translation, since this is a distance and
        // not a position.
        corners_[i].outwardOffset = {(toPixels.d * outwards.x - toPixels.c * outwards.y) / scale,
                                     (toPixels.a * outwards.y - toPixels.b * outwards.x) / scale};
    }
}

Vec2 Outline::at(std::size_t corner, float pixelsOutwards) const {
    const auto& [point, pixel, outwards] = corners_[corner % corners_.size()];
    return point + outwards * pixelsOutwards;
}

}  // namespace engine
