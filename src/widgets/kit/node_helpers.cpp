/*
 * Creates the nodes of a screen and fits them into place. The creating functions build on each
 * other: a paragraph is a label with a line width, and a button made from a frame name wraps the
 * sprite of that frame. The placing and shrinking functions measure a node once, so call them
 * after its text and font are final.
 */
#include "widgets/kit/node_helpers.h"

#include <algorithm>

#include "controller/base/current_screen.h"
#include "controller/game_controller.h"
#include "widgets/kit/asset_manager.h"

using namespace engine;

namespace {

Ref<NineSlice> resizeNineSlice(Ref<NineSlice> picture, Size size) {
    // Width and height are replaced separately, so {200, 0} gives a width of 200 and the picture's
    // own height.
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

Ref<Sprite> makeSprite(std::string_view frameName) {
    return AssetManager::getInstance()->createFromSpriteSheetWithFrameName(frameName);
}

Ref<NineSlice> makeNineSlice(std::string_view frameName, Size size) {
    return resizeNineSlice(AssetManager::getInstance()->scale9CreateFromSpriteSheetWithFrameName(frameName), size);
}

Ref<NineSlice> makeNineSliceFromFile(std::string_view fileName, Size size) {
    return resizeNineSlice(NineSlice::fromFile(fileName), size);
}

Ref<QuobiLabel> makeLabel(const std::string& text, const char* font, float fontSize, Color color) {
    // Does not call `createLabelWithTTF`, because that function returns null if the font file is missing. The
    // constructor uses the system font instead.
    auto label = create<QuobiLabel>(font, static_cast<int>(fontSize));
    label->setString(text);
    label->setColor(color);
    return label;
}

Ref<QuobiLabel> makeParagraph(const std::string& text, const char* font, float fontSize, Color color,
                              float maxLineWidth, Align align) {
    auto label = makeLabel(text, font, fontSize, color);
    label->setMaxLineWidth(maxLineWidth);
    label->setAlignment(align, VerticalAlign::Center);
    return label;
}

Ref<ColorLayer> makeColorRectangle(Color color, Size size) {
    auto band = create<ColorLayer>(color, size);
    band->setAnchor({0.5f, 0.5f});
    band->setAnchorAffectsPosition(true);
    return band;
}

Ref<MenuItem> makeButton(Ref<Node> picture, MenuItem::Handler onTapped) {
    return create<MenuItem>(std::move(picture), std::move(onTapped));
}

Ref<MenuItem> makeButton(std::string_view frameName, MenuItem::Handler onTapped) {
    return makeButton(makeSprite(frameName), std::move(onTapped));
}

void moveBeside(const Node& neighbour, Node& node, Side side, float gap) {
    const Rect theirs = neighbour.bounds();
    const Rect own = node.bounds();
    // Holds the distance between the centers for both axes; directionOf() then zeroes the axis
    // that stays aligned. Widths of 100 and 40 with a gap of 10 put the centers 50 + 20 + 10 = 80
    // apart for Left or Right.
    const Vec2 distance{(theirs.width + own.width) / 2 + gap, (theirs.height + own.height) / 2 + gap};
    const Vec2 middle = theirs.center() + distance * directionOf(side);
    // Shifts the node by the difference between the centers, so the result does not depend on its
    // anchor.
    node.setPosition(node.position() + middle - own.center());
}

void fitInto(Node& node, Size maxSize) {
    // A node without a size keeps its scale, because the divisions below need values above 0.
    if (node.width() <= 0 || node.height() <= 0) return;
    // The smaller ratio respects both limits. It may exceed 1: a node of 100 x 50 in a space of
    // 200 x 200 is enlarged by 2.
    node.setScale(std::min(maxSize.width / node.width(), maxSize.height / node.height()));
}

void shrinkToWidth(Node& node, float width) {
    constexpr float kLeastScale = 0.5f;
    constexpr std::size_t kMaxUncutBytes = 32;
    // Must come before the width is measured. With a width of 100, a long text is cut at 200 and
    // then scaled by 0.5, which is the least scale it can get. The limit counts bytes, so letters
    // outside ASCII reach it sooner. The 0 removes a cut that an earlier, longer text needed.
    if (auto* label = as<Label>(&node))
        label->setTruncationWidth(label->string().size() > kMaxUncutBytes ? width / kLeastScale : 0);
    node.setScale(node.width() > width ? width / node.width() : 1);
}

void shrinkToHeight(Node& node, float height) { node.setScale(node.height() > height ? height / node.height() : 1); }

float safeAreaTopInset() { return controller().screen().getSafeArea().top; }
