/*
 * Lays a stretched background and a centered title over a color layer. The constructor makes the
 * label empty and sends the text through setTitle, so the first title is fitted to the bar like
 * later ones.
 */
#include "widgets/panels/title_bar.h"

#include "widgets/kit.h"

using namespace engine;

Vec2 TitleBar::positionAtTopOfScreen() { return {0, visibleSize().height - safeAreaTopInset() - kHeight}; }

TitleBar::TitleBar(const std::string& title) : ColorLayer(palette::kHeader, {visibleSize().width, kHeight}) {
    background_ = putInCenter(*this, makeSprite("topheader_bg.png"));
    background_->setScaleX(width() / background_->width());
    titleLabel_ = putInCenter(*this, makeLabel("", fonts::kBold, 25, colors::yellow));
    setTitle(title);
}

void TitleBar::setTitle(const std::string& title, float sideMargin) {
    titleLabel_->setString(title);
    // On a bar 640 wide, the default margin leaves 640 - 2 * 67 = 506 for the title.
    shrinkToWidth(*titleLabel_, width() - 2 * sideMargin);
}

void TitleBar::showCloseButton(MenuItem::Handler onTapped) {
    if (closeButton_) return;
    closeButton_ = makeButton("cross_btn.png", std::move(onTapped));
    putButton(*this, closeButton_, {width() - kHeight / 2, kHeight / 2}, 1000);
}
