#include "engine/pictures/nine_slice.h"

#include "engine/drawing/canvas.h"

namespace engine {
namespace {

// A grid line between two slices: its position on the screen (`to`), its position in the picture (`from`), and its
// opacity from 0 to 1 (`cover`).
struct Cut {
    float to;
    float from;
    float cover = 1;
};

// Four grid lines, and two more if the edges are smoothed.
struct Cuts {
    std::array<Cut, 6> all;
    std::size_t count;
    const Cut& operator[](std::size_t i) const { return all[i]; }
};

// Shrinks both insets in proportion if together they are longer than the side.
void fit(float& first, float& last, float length) {
    if (const float together = first + last; together > length) {
        first *= length / together;
        last *= length / together;
    }
}

Cuts cutsOf(float length, float pictureLength, float first, float last) {
    fit(first, last, pictureLength);
    float firstShown = first;
    float lastShown = last;
    fit(firstShown, lastShown, length);
    return {{{{0, 0}, {firstShown, first}, {length - lastShown, pictureLength - last}, {length, pictureLength}}}, 4};
}

// Fades out the outermost pixel, so that a rotated sprite has smooth edges.
Cuts smoothened(const Cuts& cuts, float pixel) {
    const auto moved = [&](const Cut& cut, float pixels, float cover) {
        return Cut{cut.to + pixels * pixel, cut.from + pixels * pixel, cover};
    };
    return {{moved(cuts[0], -0.5f, 0), moved(cuts[0], 0.5f, 1), cuts[1], cuts[2], moved(cuts[3], -0.5f, 1),
             moved(cuts[3], 0.5f, 0)},
            6};
}

}  // namespace

Ref<NineSlice> NineSlice::fromFile(std::string_view file) { return showing<NineSlice>(file); }
Ref<NineSlice> NineSlice::fromFrame(std::string_view name) { return fromFrame(frame(name)); }
Ref<NineSlice> NineSlice::fromFrame(Ref<Frame> frame) { return showing<NineSlice>(frame); }
Ref<NineSlice> NineSlice::fromTexture(Ref<Texture> texture) { return showing<NineSlice>(texture); }

void NineSlice::draw(Canvas& canvas) const {
    if (!texture()) return;
    const Rect part = textureRect();
    const Size size = contentSize();
    const float w = part.width / 3;
    const float h = part.height / 3;
    const Insets insets = insets_.value_or(Insets{w, w, h, h});

    // The positions of the grid lines are measured from the top left, like the coordinates of the texture.
    Cuts columns = cutsOf(size.width, part.width, insets.left, insets.right);
    Cuts rows = cutsOf(size.height, part.height, insets.top, insets.bottom);
    if (canvas.isTurned()) {
        columns = smoothened(columns, canvas.pixelSize().width);
        rows = smoothened(rows, canvas.pixelSize().height);
    }
    const auto corner = [&](const Cut& column, const Cut& row) -> Vertex {
        return {{isFlippedX() ? size.width - column.to : column.to, isFlippedY() ? row.to : size.height - row.to},
                {part.x + column.from, part.y + row.from},
                canvas.tint(),
                column.cover * row.cover};
    };
    auto& vertices = canvas.freshVertices();
    for (std::size_t y = 1; y < rows.count; ++y) {
        for (std::size_t x = 1; x < columns.count; ++x) {
            const Vertex topLeft = corner(columns[x - 1], rows[y - 1]);
            const Vertex bottomRight = corner(columns[x], rows[y]);
            if (topLeft.position.x == bottomRight.position.x || topLeft.position.y == bottomRight.position.y) continue;
            const Vertex topRight = corner(columns[x], rows[y - 1]);
            const Vertex bottomLeft = corner(columns[x - 1], rows[y]);
            vertices.insert(vertices.end(), {bottomLeft, bottomRight, topLeft, topLeft, bottomRight, topRight});
        }
    }
    canvas.triangles(texture().get(), vertices);
}

}  // namespace engine
