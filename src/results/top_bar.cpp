/*
 * Places the coin display and the energy bar in one row at the top and keeps their values current.
 * The constructor fills in the values itself, and a later change appears only after another call
 * of updateChips.
 */
#include "results/top_bar.h"

#include "controller/economy/store.h"
#include "controller/flow/navigation.h"
#include "controller/game_controller.h"
#include "platform/settings_keys.h"
#include "widgets/kit.h"

using namespace engine;

namespace {
constexpr char kStoreSource[] = "result screen";
}

TopBar::TopBar() {
    const float itemWidth = 0.35f * width();
    coinDisplay_ = put(*this, create<CoinDisplay>(CoinDisplay::Style::Result, Size{itemWidth, 0}));
    energyBar_ = put(*this, create<EnergyBar>(EnergyBar::Style::Result, itemWidth));

    // The row depends on the height of the coin display, so the display must exist before this
    // line.
    const float y = height() - safeAreaTopInset() - 1.1f * coinDisplay_->height();
    coinDisplay_->setPosition({itemWidth / 2 + 16, y});
    // Mirrors the coin display. At a width of 1000 the items are 350 wide and stand at 191 and
    // 809.
    energyBar_->setPosition({width() - coinDisplay_->x(), y});
    updateChips();
}

void TopBar::updateChips() {
    coinDisplay_->refresh();
    energyBar_->refresh();
}

void TopBar::shopButtonSelector(const Node& sender) const {
    if (!controller().navigation().checkOnlineOrShowRetryDialog()) return;
    playTapSound();
    // Compares addresses, so a child of the energy bar would open the coin store.
    if (&sender == energyBar_.get()) {
        controller().store().setEnergyStoreSource(kStoreSource);
        controller().store().getIAPListForEnergy();
        settings().setBool(keys::kEnergyStoreClicked, true);
    } else {
        controller().store().setCoinStoreSource(kStoreSource);
        controller().store().getIAPListForChips();
        settings().setBool(keys::kCoinStoreClicked, true);
    }
}
