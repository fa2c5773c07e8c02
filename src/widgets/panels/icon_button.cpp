/*
 * Lays out icon, divider and caption from left to right, each placed from the edge or position of
 * the one before it.
 */
#include "widgets/panels/icon_button.h"

#include "widgets/kit.h"

using namespace engine;

IconButton::IconButton(const Style& style, const std::string& caption, Handler onTapped)
    : MenuItem(makeNineSlice(style.backgroundFrameName, {style.width, 0}), std::move(onTapped)) {
    constexpr float kCaptionGap = 10;
    const float middle = height() / 2;
    const auto icon = putLeftAligned(*this, makeSprite(style.iconFrameName), {style.iconGap, middle});
    const auto divider =
        put(*this, makeSprite(style.dividerFrameName), {icon->bounds().right() + style.dividerGap, middle});

    const float left = divider->x() + kCaptionGap;
    const auto text =
        putLeftAligned(*this, makeLabel(caption, style.font, style.fontSize, style.color), {left, middle});
    shrinkToWidth(*text, width() - left - kCaptionGap);
    // Centres on the whole button, but not further left than `left`. With a width of 190, a text
    // width of 60 and `left` at 80, the centred x of 65 becomes 80.
    if (style.isCaptionCentered) text->setX(std::max(left, (width() - text->bounds().width) / 2));
}
