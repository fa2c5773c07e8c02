/*
 * Computes the union of rectangles, the inverse of a transform and the upright bounds of a
 * transformed rectangle.
 */
#include "engine/core/geometry.h"

#include <algorithm>
#include <limits>

namespace engine {

Rect unionOf(const Rect& a, const Rect& b) {
    const float left = std::min(a.x, b.x);
    const float bottom = std::min(a.y, b.y);
    return {left, bottom, std::max(a.right(), b.right()) - left, std::max(a.top(), b.top()) - bottom};
}

Transform Transform::inverse() const {
    const float determinant = a * d - b * c;
    if (determinant == 0) {
        // Comparisons with NaN are false, so Rect::contains rejects the points this transform
        // produces.
        constexpr float notANumber = std::numeric_limits<float>::quiet_NaN();
        return {notANumber, notANumber, notANumber, notANumber, notANumber, notANumber};
    }
    const Transform inverted{d / determinant, -b / determinant, -c / determinant, a / determinant, 0, 0};
    // The inverse must undo the translation before the scale, so its own translation is the
    // inverted linear part applied to (-tx, -ty). With a = d = 2, b = c = 0 and tx = 10,
    // inverted.a is 0.5 and origin.x is -5, so x = 10 maps back to 0.
    const Vec2 origin = inverted({-tx, -ty});
    return {inverted.a, inverted.b, inverted.c, inverted.d, origin.x, origin.y};
}

Rect Transform::transformedBounds(const Rect& rect) const {
    // Rotation or a negative scale can bring any corner to any side, so two opposite corners would
    // not be enough.
    const Vec2 corners[] = {(*this)({rect.x, rect.y}), (*this)({rect.right(), rect.y}), (*this)({rect.x, rect.top()}),
                            (*this)({rect.right(), rect.top()})};
    Vec2 low = corners[0];
    Vec2 high = corners[0];
    for (const Vec2 corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace engine
