#include "engine/pictures/nine_slice.h"

#include "engine/drawing/canvas.h"

namespace engine {
namespace {

// One line of the grid along a side: on the screen, in the picture, and whether anything is seen of it.
struct Cut {
    float to;
    float from;
    float cover = 1;
};
using Cuts = std::vector<Cut>;

// Insets longer than the side shrink in proportion.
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
    return {{0, 0}, {firstShown, first}, {length - lastShown, pictureLength - last}, {length, pictureLength}};
}

// The outermost pixel fades out.
void smoothen(Cuts& cuts, float pixel) {
    const float half = pixel / 2;
    const Cut first = cuts.front();
    const Cut last = cuts.back();
    cuts.front() = {first.to + half, first.from + half};
    cuts.back() = {last.to - half, last.from - half};
    cuts.insert(cuts.begin(), {first.to - half, first.from - half, 0});
    cuts.push_back({last.to + half, last.from + half, 0});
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

    // From the top left, like the texture.
    Cuts columns = cutsOf(size.width, part.width, insets.left, insets.right);
    Cuts rows = cutsOf(size.height, part.height, insets.top, insets.bottom);
    if (canvas.isTurned()) {
        smoothen(columns, canvas.pixelSize().width);
        smoothen(rows, canvas.pixelSize().height);
    }
    const auto corner = [&](const Cut& column, const Cut& row) -> Vertex {
        return {{isFlippedX() ? size.width - column.to : column.to, isFlippedY() ? row.to : size.height - row.to},
                {part.x + column.from, part.y + row.from},
                canvas.tint(),
                column.cover * row.cover};
    };
    std::vector<Vertex> vertices;
    vertices.reserve(6 * (rows.size() - 1) * (columns.size() - 1));
    for (std::size_t y = 1; y < rows.size(); ++y) {
        for (std::size_t x = 1; x < columns.size(); ++x) {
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
