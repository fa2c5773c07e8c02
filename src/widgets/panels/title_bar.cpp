#include "widgets/panels/title_bar.h"

#include "widgets/kit.h"

using namespace engine;

Vec2 TitleBar::topOfScreen() { return {0, visibleSize().height - safeAreaTop() - kHeight}; }

TitleBar::TitleBar(const std::string& title) : ColorLayer(palette::kHeader, {visibleSize().width, kHeight}) {
    background_ = putInMiddle(*this, makeSprite("topheader_bg.png"));
    background_->setScaleX(width() / background_->width());
    title_ = putInMiddle(*this, makeLabel("", fonts::kBold, 25, colors::yellow));
    setTitle(title);
}

void TitleBar::setTitle(const std::string& title, float roomAtEnds) {
    title_->setString(title);
    shrinkToWidth(*title_, width() - 2 * roomAtEnds);
}

void TitleBar::showCloseButton(MenuItem::Handler whenTapped) {
    if (closeButton_) return;
    closeButton_ = makeButton("cross_btn.png", std::move(whenTapped));
    putButton(*this, closeButton_, {width() - kHeight / 2, kHeight / 2}, 1000);
}
