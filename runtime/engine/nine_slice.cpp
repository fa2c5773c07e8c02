/*
 * Draws a texture as a grid of three by three pieces, so that its corners keep their size while
 * the middle stretches. The factories return null if begin() fails. draw() cuts the texture at the
 * insets, cuts the node at the same distances from its edges, and sends the pieces to the canvas
 * as one list of triangles.
 */
#include "engine/nine_slice.h"

#include <array>

#include "engine/canvas.h"

namespace engine {
namespace {

// Where a side is cut: at both ends and both insets. Insets longer than the side shrink in proportion.
std::array<float, 4> cuts(float length, float first, float last) {
    // For a length of 10, the insets 8 and 12 shrink to 4 and 6. Both cuts then meet at 4, and the
    // middle piece has no length.
    if (const float together = first + last; together > length) {
        first *= length / together;
        last *= length / together;
    }
    return {0, first, length - last, length};
}

}  // namespace

Ref<NineSlice> NineSlice::fromFile(std::string_view file) {
    auto slice = create<NineSlice>();
    return slice->begin(file) ? slice : nullptr;
}

Ref<NineSlice> NineSlice::fromFrame(std::string_view name) { return fromFrame(frame(name)); }

Ref<NineSlice> NineSlice::fromFrame(Ref<Frame> frame) {
    auto slice = create<NineSlice>();
    return slice->begin(frame) ? slice : nullptr;
}

Ref<NineSlice> NineSlice::fromTexture(Ref<Texture> texture) {
    auto slice = create<NineSlice>();
    return slice->begin(texture) ? slice : nullptr;
}

void NineSlice::draw(Canvas& canvas) const {
    if (!texture()) return;
    const Rect part = textureRect();
    const Size size = contentSize();
    const float w = part.width / 3;
    const float h = part.height / 3;
    // Without insets of its own, the slice is cut into thirds.
    const Insets insets = insets_.value_or(Insets{w, w, h, h});

    // From the top left, like the texture.
    const auto fromX = cuts(part.width, insets.left, insets.right);
    const auto fromY = cuts(part.height, insets.top, insets.bottom);
    // The outer pieces keep their length from the texture. A part 30 wide with insets of 10 on a
    // node 100 wide is cut at 0, 10, 90 and 100, so only the middle grows, from 10 to 80.
    const auto toX = cuts(size.width, fromX[1], part.width - fromX[2]);
    const auto toY = cuts(size.height, fromY[1], part.height - fromY[2]);
    const auto corner = [&](int column, int row) -> Vertex {
        const float x = toX[column];
        const float y = toY[row];
        // Flipping mirrors the position but leaves the texture point as it is, which turns the
        // picture round together with its insets.
        return {{isFlippedX() ? size.width - x : x, isFlippedY() ? y : size.height - y},
                {part.x + fromX[column], part.y + fromY[row]},
                canvas.tint()};
    };
    std::vector<Vertex> vertices;
    // Nine pieces of two triangles each have 54 vertices.
    vertices.reserve(54);
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const Vertex topLeft = corner(column, row);
            const Vertex bottomRight = corner(column + 1, row + 1);
            // A piece without width or height would show nothing.
            if (topLeft.position.x == bottomRight.position.x || topLeft.position.y == bottomRight.position.y) continue;
            const Vertex topRight = corner(column + 1, row);
            const Vertex bottomLeft = corner(column, row + 1);
            vertices.insert(vertices.end(), {bottomLeft, bottomRight, topLeft, topLeft, bottomRight, topRight});
        }
    }
    canvas.triangles(texture().get(), vertices);
}

}  // namespace engine
