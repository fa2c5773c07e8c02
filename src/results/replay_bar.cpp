#include "results/replay_bar.h"

#include "widgets/kit.h"

using namespace engine;

namespace {
// The y position of the buttons, as a fraction of the bar's height. It is halfway between the lower edge of the bar and
// the auto-replay panel.
constexpr float kButtonsHeight = 0.38f;
}  // namespace

ReplayBar::ReplayBar(std::function<void(Button)> whenTapped) : Road(kHeight, 4), whenTapped_(std::move(whenTapped)) {
    homeItem_ =
        create<MenuItem>(makeSprite("home.png"), makeSprite("home_pressed.png"), [this] { whenTapped_(Button::Home); });
    homeItem_->setPosition(at(0.5f, kButtonsHeight));
    put(*this, create<Menu>(homeItem_));
}

void ReplayBar::offerPlayAgain(int energyCost) {
    const auto pressed = makeSprite("yq_win_playagain_btn.png");
    pressed->setColor({225, 225, 225});
    playAgainItem_ =
        create<MenuItem>(makeSprite("yq_win_playagain_btn.png"), pressed,
                         makeSprite("yq_win_playagain_btn_disabled.png"), [this] { whenTapped_(Button::PlayAgain); });
    MenuItem& item = *playAgainItem_;
    putFromLeft(item, makeLabel("PLAY", fonts::kBold, 30, colors::black), {30, 0.70f * item.height()}, 1);
    putFromLeft(item, makeLabel("AGAIN", fonts::kBold, 30, colors::black), {30, 0.37f * item.height()}, 1);
    energyCost_ = put(item, makeLabel(std::to_string(energyCost), fonts::kBold, 45), item.at(0.67f, kFaceMiddle), 1);
    shrinkToWidth(*energyCost_, 0.2f * item.width());

    // The two buttons are centered as a pair.
    constexpr float kGap = 24;
    homeItem_->setX((width() - kGap - item.width()) / 2);
    putBeside(*homeItem_, playAgainItem_, Side::Right, kGap);
}

void ReplayBar::enablePlayAgain(bool enabled) {
    if (!playAgainItem_) return;
    playAgainItem_->setEnabled(enabled);
    energyCost_->setOpacity(enabled ? 255 : 150);
}
