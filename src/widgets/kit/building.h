#pragma once

#include <string>
#include <string_view>

#include "engine/pictures/nine_slice.h"
#include "engine/scene/color_layer.h"
#include "engine/widgets/menu.h"
#include "widgets/kit/quobi_label.h"

// The words in which a screen is built, one line for each thing on it, from top to bottom:
//
//     auto card = put(*this, makeNineSlice("popopbg.png", {500, 400}), at(0.5f, 0.5f));
//     auto title = put(*card, makeLabel("WELL DONE", fonts::kBold, 30, palette::kInk), card->at(0.5f, 0.9f));
//     auto story = putBelow(*title, makeParagraph(text, fonts::kMedium, 24, palette::kInk, 440), 20);
//     auto ok = makeButton(makeNineSlice("green_btn.png", {200, 0}), [this] { close(); });
//     putOnFace(*ok, makeLabel("OK", fonts::kBold, 25));
//     putButton(*card, ok, card->at(0.5f, 0.15f));

// ---- Things. Sprites and nine-slices are frames of the sheets; loose files come from Sprite::fromFile.
engine::Ref<engine::Sprite> makeSprite(std::string_view frame);
// A side of 0 stays the picture's own.
engine::Ref<engine::NineSlice> makeNineSlice(std::string_view frame, engine::Size size = {});
engine::Ref<engine::NineSlice> makeNineSliceOfFile(std::string_view file, engine::Size size = {});

engine::Ref<QuobiLabel> makeLabel(const std::string& text, const char* font, float size,
                                  engine::Color color = engine::colors::white);
// Breaks into lines of at most `lineWidth`.
engine::Ref<QuobiLabel> makeParagraph(const std::string& text, const char* font, float size, engine::Color color,
                                      float lineWidth, engine::Align align = engine::Align::Center);

// An area of one colour that is placed by its middle, as pictures are.
engine::Ref<engine::ColorLayer> makeBand(engine::Color color, engine::Size size);

engine::Ref<engine::MenuItem> makeButton(engine::Ref<engine::Node> picture, engine::MenuItem::Handler whenTapped);
engine::Ref<engine::MenuItem> makeButton(std::string_view frame, engine::MenuItem::Handler whenTapped);

// ---- Places. Each adds the node and gives it back.
template <typename T>
engine::Ref<T> put(engine::Node& parent, engine::Ref<T> node, engine::Vec2 position = {}, int z = 0) {
    node->setPosition(position);
    parent.addChild(node, z);
    return node;
}

template <typename T>
engine::Ref<T> putInMiddle(engine::Node& parent, engine::Ref<T> node, int z = 0) {
    return put(parent, std::move(node), parent.at(0.5f, 0.5f), z);
}

// A button's face lies on a thick lower edge, so its middle is at this share of the whole height.
inline constexpr float kFaceMiddle = 0.54f;

template <typename T>
engine::Ref<T> putOnFace(engine::Node& button, engine::Ref<T> caption) {
    return put(button, std::move(caption), button.at(0.5f, kFaceMiddle));
}

// With the middle of its left edge at `position`, where it stays when a label's text changes.
template <typename T>
engine::Ref<T> putFromLeft(engine::Node& parent, engine::Ref<T> node, engine::Vec2 position, int z = 0) {
    node->setAnchor({0, 0.5f});
    return put(parent, std::move(node), position, z);
}

enum class Side { Left, Right, Above, Below };
// Moves `node` to a side of its sibling, middle to middle, with a gap between their scaled boxes.
void placeBeside(const engine::Node& neighbour, engine::Node& node, Side side, float gap);

template <typename T>
engine::Ref<T> putBeside(const engine::Node& neighbour, engine::Ref<T> node, Side side, float gap) {
    placeBeside(neighbour, *node, side, gap);
    neighbour.parent()->addChild(node, neighbour.z());
    return node;
}

template <typename T>
engine::Ref<T> putBelow(const engine::Node& neighbour, engine::Ref<T> node, float gap) {
    return putBeside(neighbour, std::move(node), Side::Below, gap);
}

// A button in a menu of its own, which is its parent.
template <typename T>
engine::Ref<T> putButton(engine::Node& parent, engine::Ref<T> button, engine::Vec2 position, int z = 0) {
    button->setPosition(position);
    parent.addChild(engine::create<engine::Menu>(button), z);
    return button;
}

// ---- Sizes.
// Scales it, keeping its shape, until it just fits.
void fitInto(engine::Node& node, engine::Size box);
// For names and texts from outside: scaled down when it is wider, else shown at its own size. A text that would become
// too small to read is cut off.
void shrinkToWidth(engine::Node& node, float width);
// For paragraphs from outside, which may have many lines.
void shrinkToHeight(engine::Node& node, float height);

// What a notch takes from the top of the screen.
float safeAreaTop();
