/*
 * Provides the common building blocks of the social panels, which add their parts to a box or row
 * that the caller passes in.
 */
#include "social/panel_style.h"

#include <algorithm>

#include "platform/device/game_helper.h"

using namespace engine;

namespace social_style {

Ref<TitleBar> putTitleBar(Node& box, const std::string& title) {
    return put(box, create<TitleBar>(title), {-box.x(), box.height() + TitleBar::kGapBelow});
}

void putFooter(Node& box, float height) {
    put(box, makeNineSlice("social_foot.png", {box.width(), height}))->setAnchor({0, 0});
}

Size listSizeAboveFooter(const Node& box) {
    constexpr float kRoundedTopHeight = 15;
    // This assumes a footer of kFooterHeight: a box 800 high leaves 800 - 75 - 15 = 710 for the
    // list.
    return {box.width(), box.height() - kFooterHeight - kRoundedTopHeight};
}

void putRowBackground(Node& row) {
    constexpr float kLineHeight = 2;
    put(row, create<ColorLayer>(kRowYellow, row.contentSize()));
    // Added after the background, so that the line is drawn on top of it.
    put(row, create<ColorLayer>(Color{255, 225, 0}, Size{row.width(), kLineHeight}));
}

Ref<QuobiLabel> makeNameLabel(const std::string& name, int maxCharacters, float maxWidth, const char* font,
                              float fontSize, Color color) {
    std::string text = GameHelper::getInstance()->getTrimmedStringWithRange(name, maxCharacters);
    std::ranges::replace(text, '\n', ' ');
    auto label = makeLabel(text, font, fontSize, color);
    // Shrinking comes last, because the width depends on the final text.
    shrinkToWidth(*label, maxWidth);
    return label;
}

}  // namespace social_style
