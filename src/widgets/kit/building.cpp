/*
 * Creates the pictures, labels and buttons of a screen, and sizes and places them. Frames come
 * from the shared AssetManager, and both nine-slice functions set their size through `stretched`.
 * The placing and fitting functions measure the node as it is at the call, so its text and font
 * must be set before.
 */
#include "widgets/kit/building.h"

#include <algorithm>

#include "controller/base/current_screen.h"
#include "controller/game_controller.h"
#include "widgets/kit/asset_manager.h"

using namespace engine;

namespace {

// With {200, 0} and a picture 80 high, the result is 200 by 80.
Ref<NineSlice> stretched(Ref<NineSlice> picture, Size size) {
    if (size.width == 0) size.width = picture->width();
    if (size.height == 0) size.height = picture->height();
    picture->setContentSize(size);
    return picture;
}

Vec2 directionOf(Side side) {
    if (side == Side::Left) return {-1, 0};
    if (side == Side::Right) return {1, 0};
    return {0, side == Side::Above ? 1.0f : -1.0f};
}

}  // namespace

Ref<Sprite> makeSprite(std::string_view frame) {
    return AssetManager::getInstance()->createFromSpriteSheetWithFrameName(frame);
}

Ref<NineSlice> makeNineSlice(std::string_view frame, Size size) {
    return stretched(AssetManager::getInstance()->scale9CreateFromSpriteSheetWithFrameName(frame), size);
}

Ref<NineSlice> makeNineSliceOfFile(std::string_view file, Size size) {
    return stretched(NineSlice::fromFile(file), size);
}

Ref<QuobiLabel> makeLabel(const std::string& text, const char* font, float size, Color color) {
    // Does not call `createLabelWithTTF`, because that function returns null if the font file is missing. The
    // constructor uses the system font instead.
    auto label = create<QuobiLabel>(font, static_cast<int>(size));
    label->setString(text);
    label->setColor(color);
    return label;
}

Ref<QuobiLabel> makeParagraph(const std::string& text, const char* font, float size, Color color, float lineWidth,
                              Align align) {
    auto label = makeLabel(text, font, size, color);
    label->setMaxLineWidth(lineWidth);
    label->setAlignment(align, VerticalAlign::Center);
    return label;
}

Ref<ColorLayer> makeBand(Color color, Size size) {
    auto band = create<ColorLayer>(color, size);
    band->setAnchor({0.5f, 0.5f});
    band->setAnchorCounts(true);
    return band;
}

Ref<MenuItem> makeButton(Ref<Node> picture, MenuItem::Handler whenTapped) {
    return create<MenuItem>(std::move(picture), std::move(whenTapped));
}

Ref<MenuItem> makeButton(std::string_view frame, MenuItem::Handler whenTapped) {
    return makeButton(makeSprite(frame), std::move(whenTapped));
}

void placeBeside(const Node& neighbour, Node& node, Side side, float gap) {
    const Rect theirs = neighbour.bounds();
    const Rect own = node.bounds();
    // Half of both boxes plus the gap separates the middles: widths of 100 and 60 with a gap of 10
    // give 90. The direction then zeroes the other axis.
    const Vec2 distance{(theirs.width + own.width) / 2 + gap, (theirs.height + own.height) / 2 + gap};
    const Vec2 middle = theirs.middle() + distance * directionOf(side);
    // Shifts by the difference between the middles, so the node's anchor need not be at its
    // middle.
    node.setPosition(node.position() + middle - own.middle());
}

void fitInto(Node& node, Size box) {
    // Avoids a division by zero; an empty node keeps its scale.
    if (node.width() <= 0 || node.height() <= 0) return;
    // The smaller ratio wins: 200 by 50 in a box of 100 by 100 gets 0.5. A smaller node is
    // enlarged.
    node.setScale(std::min(box.width / node.width(), box.height / node.height()));
}

void shrinkToWidth(Node& node, float width) {
    constexpr float kLeastScale = 0.5f;
    // Must precede the measuring below. For a width of 100 the cut-off is 200, which corresponds
    // to a scale of 0.5.
    if (auto* label = as<Label>(&node)) label->setCutOff(width / kLeastScale);
    node.setScale(node.width() > width ? width / node.width() : 1);
}

// Replaces the scale, including one set by shrinkToWidth, so the two do not add up.
void shrinkToHeight(Node& node, float height) { node.setScale(node.height() > height ? height / node.height() : 1); }

float safeAreaTop() { return controller().screen().getSafeArea().top; }
