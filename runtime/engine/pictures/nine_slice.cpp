#include "engine/pictures/nine_slice.h"

#include "engine/drawing/canvas.h"

namespace engine {
namespace {

// A grid line at the edge of a slice: its position in the sprite (`to`), its position in the picture (`from`), and its
// opacity from 0 to 1 (`cover`).
struct GridLine {
    float to;
    float from;
    float cover = 1;
};

// Four grid lines, and two more if the edges are smoothed.
struct GridLines {
    std::array<GridLine, 6> lines;
    std::size_t count;
    const GridLine& operator[](std::size_t i) const { return lines[i]; }
};

// Shrinks both insets in proportion if together they are longer than the side.
void shrinkToFit(float& first, float& last, float length) {
    if (const float together = first + last; together > length) {
        first *= length / together;
        last *= length / together;
    }
}

GridLines makeGridLines(float length, float pictureLength, float first, float last) {
    shrinkToFit(first, last, pictureLength);
    float firstShown = first;
    float lastShown = last;
    shrinkToFit(firstShown, lastShown, length);
    return {{{{0, 0}, {firstShown, first}, {length - lastShown, pictureLength - last}, {length, pictureLength}}}, 4};
}

// Fades out the outermost pixel, so that a rotated sprite has smooth edges.
GridLines withSmoothEdges(const GridLines& lines, float pixelSize) {
    const auto moved = [&](const GridLine& cut, float pixels, float cover) {
        return GridLine{cut.to + pixels * pixelSize, cut.from + pixels * pixelSize, cover};
    };
    return {{moved(lines[0], -0.5f, 0), moved(lines[0], 0.5f, 1), lines[1], lines[2], moved(lines[3], -0.5f, 1),
             moved(lines[3], 0.5f, 0)},
            6};
}

}  // namespace

Ref<NineSlice> NineSlice::fromFile(std::string_view file) { return createSprite<NineSlice>(file); }
Ref<NineSlice> NineSlice::fromFrame(std::string_view name) { return fromFrame(findSheetFrame(name)); }
Ref<NineSlice> NineSlice::fromFrame(Ref<SheetFrame> frame) { return createSprite<NineSlice>(frame); }

void NineSlice::draw(Canvas& canvas) const {
    if (!texture()) return;
    const Rect part = textureRect();
    const Size size = contentSize();
    const float w = part.width / 3;
    const float h = part.height / 3;
    const Insets insets = insets_.value_or(Insets{w, w, h, h});

    // The positions of the grid lines are measured from the top left, like the coordinates of the texture.
    GridLines columns = makeGridLines(size.width, part.width, insets.left, insets.right);
    GridLines rows = makeGridLines(size.height, part.height, insets.top, insets.bottom);
    if (canvas.isRotated()) {
        columns = withSmoothEdges(columns, canvas.pixelSize().width);
        rows = withSmoothEdges(rows, canvas.pixelSize().height);
    }
    const auto corner = [&](const GridLine& column, const GridLine& row) -> Vertex {
        return {{isFlippedX() ? size.width - column.to : column.to, size.height - row.to},
                {part.x + column.from, part.y + row.from},
                canvas.tint(),
                column.cover * row.cover};
    };
    auto& vertices = canvas.scratchVertices();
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
    canvas.drawTriangles(texture().get(), vertices);
}

}  // namespace engine
