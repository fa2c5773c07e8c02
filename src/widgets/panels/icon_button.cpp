#include "widgets/panels/icon_button.h"

#include "widgets/kit.h"

using namespace engine;

IconButton::IconButton(const Look& look, const std::string& caption, Handler whenTapped)
    : MenuItem(makeNineSlice(look.picture, {look.width, 0}), std::move(whenTapped)) {
    constexpr float kCaptionGap = 10;
    const float middle = height() / 2;
    const auto icon = putFromLeft(*this, makeSprite(look.icon), {look.iconGap, middle});
    const auto divider = put(*this, makeSprite(look.divider), {icon->bounds().right() + look.dividerGap, middle});

    const float left = divider->x() + kCaptionGap;
    const auto text = putFromLeft(*this, makeLabel(caption, look.font, look.fontSize, look.color), {left, middle});
    shrinkToWidth(*text, width() - left - kCaptionGap);
    if (look.captionCentred) text->setX(std::max(left, (width() - text->bounds().width) / 2));
}
