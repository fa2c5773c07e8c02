#pragma once

#include <array>

// Types for positions, sizes and rectangles. Unless a comment says otherwise, lengths are in points of the design
// resolution, the origin is at the bottom left, and y increases upwards.
namespace engine {

struct Vec2 {
    float x = 0;
    float y = 0;

    friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr Vec2 operator*(Vec2 a, float factor) { return {a.x * factor, a.y * factor}; }
    friend constexpr Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
    constexpr Vec2& operator+=(Vec2 other) { return *this = *this + other; }
    constexpr Vec2& operator-=(Vec2 other) { return *this = *this - other; }
    friend constexpr bool operator==(Vec2, Vec2) = default;
};

// Returns the cross product, which is positive when `b` points to the left of `a`.
constexpr float crossProduct(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

struct Size {
    float width = 0;
    float height = 0;

    // Returns the point at these fractions of the size: at(0.5f, 0.5f) is the center.
    constexpr Vec2 at(float xFraction, float yFraction) const { return {width * xFraction, height * yFraction}; }
    friend constexpr Size operator*(Size size, float factor) { return {size.width * factor, size.height * factor}; }
    friend constexpr bool operator==(Size, Size) = default;
};

struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    constexpr Rect() = default;
    constexpr Rect(float left, float bottom, float w, float h) : x(left), y(bottom), width(w), height(h) {}
    constexpr Rect(Vec2 corner, Size size) : Rect(corner.x, corner.y, size.width, size.height) {}

    constexpr float right() const { return x + width; }
    constexpr float top() const { return y + height; }
    constexpr Vec2 center() const { return {x + width / 2, y + height / 2}; }
    constexpr Size size() const { return {width, height}; }

    // Points on the border count as inside.
    constexpr bool contains(Vec2 point) const {
        return point.x >= x && point.x <= right() && point.y >= y && point.y <= top();
    }
    friend constexpr bool operator==(const Rect&, const Rect&) = default;
};

// Returns whether the rectangles overlap. Touching borders do not count.
constexpr bool overlap(const Rect& a, const Rect& b) {
    return a.x < b.right() && b.x < a.right() && a.y < b.top() && b.y < a.top();
}

// Returns the smallest rectangle that contains both rectangles.
Rect unionOf(const Rect& a, const Rect& b);

// Returns the corners counterclockwise, starting at the bottom left.
constexpr std::array<Vec2, 4> cornersOf(const Rect& rect) {
    return {{{rect.x, rect.y}, {rect.right(), rect.y}, {rect.right(), rect.top()}, {rect.x, rect.top()}}};
}

// Converts points from one coordinate space to another: x' = a x + c y + tx, y' = b x + d y + ty.
struct Transform {
    float a = 1;
    float b = 0;
    float c = 0;
    float d = 1;
    float tx = 0;
    float ty = 0;

    constexpr Vec2 operator()(Vec2 point) const {
        return {a * point.x + c * point.y + tx, b * point.x + d * point.y + ty};
    }

    // Returns the combination of both transforms, which applies `inner` first.
    constexpr Transform operator*(const Transform& inner) const {
        const Vec2 origin = (*this)({inner.tx, inner.ty});
        return {a * inner.a + c * inner.b,
                b * inner.a + d * inner.b,
                a * inner.c + c * inner.d,
                b * inner.c + d * inner.d,
                origin.x,
                origin.y};
    }

    // Returns the inverse transform. A transform with a scale of 0 has no inverse. The result then converts every point
    // to NaN, which lies in no rectangle.
    Transform inverse() const;

    // Returns the smallest upright rectangle that contains the transformed `rect`.
    Rect transformedBounds(const Rect& rect) const;

    friend constexpr bool operator==(const Transform&, const Transform&) = default;
};

}  // namespace engine
