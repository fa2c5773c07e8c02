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
    coins_ = put(*this, create<CoinReadout>(CoinReadout::Look::Result, Size{itemWidth, 0}));
    energy_ = put(*this, create<EnergyReadout>(EnergyReadout::Look::Result, itemWidth));

    const float y = height() - safeAreaTop() - 1.1f * coins_->height();
    coins_->setPosition({itemWidth / 2 + 16, y});
    energy_->setPosition({width() - coins_->x(), y});
    updateChips();
}

void TopBar::updateChips() {
    coins_->refresh();
    energy_->refresh();
}

void TopBar::shopButtonSelector(const Node& sender) const {
    if (!controller().navigation().requireOnline()) return;
    playTapSound();
    if (&sender == energy_.get()) {
        controller().store().setEnergyStoreSource(kStoreSource);
        controller().store().getIAPListForEnergy();
        settings().setBool(keys::kEnergyStoreClicked, true);
    } else {
        controller().store().setCoinStoreSource(kStoreSource);
        controller().store().getIAPListForChips();
        settings().setBool(keys::kCoinStoreClicked, true);
    }
}
