#pragma once

#include <string>
#include <string_view>

#include "engine/pictures/nine_slice.h"
#include "engine/scene/color_layer.h"
#include "engine/widgets/menu.h"
#include "widgets/kit/quobi_label.h"

// Functions that create the nodes of a screen and place them. Typical code describes the screen from top to bottom:
//
//     auto card = put(*this, makeNineSlice("popopbg.png", {500, 400}), at(0.5f, 0.5f));
//     auto title = put(*card, makeLabel("WELL DONE", fonts::kBold, 30, palette::kInk), card->at(0.5f, 0.9f));
//     auto story = putBelow(*title, makeParagraph(text, fonts::kMedium, 24, palette::kInk, 440), 20);
//     auto ok = makeButton(makeNineSlice("green_btn.png", {200, 0}), [this] { close(); });
//     putCaption(*ok, makeLabel("OK", fonts::kBold, 25));
//     putButton(*card, ok, card->at(0.5f, 0.15f));

// The `make...` functions create nodes. `frameName` is the name of a frame in a loaded sprite sheet. For a separate
// image file, call `Sprite::fromFile`.
engine::Ref<engine::Sprite> makeSprite(std::string_view frameName);
// A width or height of 0 means the width or height of the picture.
engine::Ref<engine::NineSlice> makeNineSlice(std::string_view frameName, engine::Size size = {});
engine::Ref<engine::NineSlice> makeNineSliceFromFile(std::string_view fileName, engine::Size size = {});

// Creates a label with a single line. Line breaks in the text are shown as spaces.
engine::Ref<QuobiLabel> makeLabel(const std::string& text, const char* font, float fontSize,
                                  engine::Color color = engine::colors::white);
// Wraps the text at `maxLineWidth`. A single word that is wider extends beyond it.
engine::Ref<QuobiLabel> makeParagraph(const std::string& text, const char* font, float fontSize, engine::Color color,
                                      float maxLineWidth, engine::Align align = engine::Align::Center);

// Creates a rectangle of one colour. Its anchor is its center, as for sprites.
engine::Ref<engine::ColorLayer> makeColorRectangle(engine::Color color, engine::Size size);

engine::Ref<engine::MenuItem> makeButton(engine::Ref<engine::Node> picture, engine::MenuItem::Handler onTapped);
engine::Ref<engine::MenuItem> makeButton(std::string_view frameName, engine::MenuItem::Handler onTapped);

// The `put...` functions add a node to a parent and return the node.
template <typename T>
engine::Ref<T> put(engine::Node& parent, engine::Ref<T> node, engine::Vec2 position = {}, int z = 0) {
    node->setPosition(position);
    parent.addChild(node, z);
    return node;
}

template <typename T>
engine::Ref<T> putInCenter(engine::Node& parent, engine::Ref<T> node, int z = 0) {
    return put(parent, std::move(node), parent.at(0.5f, 0.5f), z);
}

// The height of the center of a button's upper surface, as a fraction of the button's height. The value is greater than
// 0.5, because the surface lies above a thick lower edge.
inline constexpr float kButtonFaceCenter = 0.54f;

template <typename T>
engine::Ref<T> putCaption(engine::Node& button, engine::Ref<T> caption) {
    return put(button, std::move(caption), button.at(0.5f, kButtonFaceCenter));
}

// Places the center of the node's left edge at `position`. The left edge stays there when the text of a label changes.
template <typename T>
engine::Ref<T> putLeftAligned(engine::Node& parent, engine::Ref<T> node, engine::Vec2 position, int z = 0) {
    node->setAnchor({0, 0.5f});
    return put(parent, std::move(node), position, z);
}

enum class Side { Left, Right, Above, Below };
// Moves `node` beside its sibling `neighbour` and aligns their centers. `gap` is the distance between their edges.
void moveBeside(const engine::Node& neighbour, engine::Node& node, Side side, float gap);

template <typename T>
engine::Ref<T> putBeside(const engine::Node& neighbour, engine::Ref<T> node, Side side, float gap) {
    moveBeside(neighbour, *node, side, gap);
    neighbour.parent()->addChild(node, neighbour.z());
    return node;
}

template <typename T>
engine::Ref<T> putBelow(const engine::Node& neighbour, engine::Ref<T> node, float gap) {
    return putBeside(neighbour, std::move(node), Side::Below, gap);
}

// Creates a menu for the button and adds the menu to `parent`.
template <typename T>
engine::Ref<T> putButton(engine::Node& parent, engine::Ref<T> button, engine::Vec2 position, int z = 0) {
    button->setPosition(position);
    parent.addChild(engine::create<engine::Menu>(button), z);
    return button;
}

// Scales the node so that it just fits into `maxSize`. Keeps its proportions.
void fitInto(engine::Node& node, engine::Size maxSize);
// Scales the node down if it is wider than `width`, or else sets its scale to 1. Use this for names and other external
// text in a single line. Cuts off the end of a text of more than 32 bytes that would become too small to read. Shorter
// texts are never cut, because a number or a price without its last digits would be wrong.
void shrinkToWidth(engine::Node& node, float width);
// Scales the node down if it is taller than `height`, or else sets its scale to 1. Use this for external text that may
// have many lines.
void shrinkToHeight(engine::Node& node, float height);

// Returns the height of the area at the top of the screen that must stay free, for example because of a notch.
float safeAreaTopInset();
