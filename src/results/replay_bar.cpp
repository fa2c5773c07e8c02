#include "results/replay_bar.h"

#include "widgets/kit.h"

using namespace engine;

namespace {
// The y position of the buttons, as a fraction of the bar's height. It is halfway between the lower edge of the bar and
// the auto-replay panel.
constexpr float kButtonsHeight = 0.38f;
}  // namespace

ReplayBar::ReplayBar(std::function<void(Button)> onTapped) : Road(kHeight, 4), onTapped_(std::move(onTapped)) {
    homeButton_ =
        create<MenuItem>(makeSprite("home.png"), makeSprite("home_pressed.png"), [this] { onTapped_(Button::Home); });
    homeButton_->setPosition(at(0.5f, kButtonsHeight));
    put(*this, create<Menu>(homeButton_));
}

void ReplayBar::addPlayAgainButton(int energyCost) {
    const auto pressed = makeSprite("yq_win_playagain_btn.png");
    pressed->setColor({225, 225, 225});
    playAgainButton_ =
        create<MenuItem>(makeSprite("yq_win_playagain_btn.png"), pressed,
                         makeSprite("yq_win_playagain_btn_disabled.png"), [this] { onTapped_(Button::PlayAgain); });
    MenuItem& item = *playAgainButton_;
    putLeftAligned(item, makeLabel("PLAY", fonts::kBold, 30, colors::black), {30, 0.70f * item.height()}, 1);
    putLeftAligned(item, makeLabel("AGAIN", fonts::kBold, 30, colors::black), {30, 0.37f * item.height()}, 1);
    energyCostLabel_ =
        put(item, makeLabel(std::to_string(energyCost), fonts::kBold, 45), item.at(0.67f, kButtonFaceCenter), 1);
    shrinkToWidth(*energyCostLabel_, 0.2f * item.width());

    // The two buttons are centered as a pair.
    constexpr float kGap = 24;
    homeButton_->setX((width() - kGap - item.width()) / 2);
    putBeside(*homeButton_, playAgainButton_, Side::Right, kGap);
}

void ReplayBar::setPlayAgainEnabled(bool enabled) {
    if (!playAgainButton_) return;
    playAgainButton_->setEnabled(enabled);
    energyCostLabel_->setOpacity(enabled ? 255 : 150);
}
