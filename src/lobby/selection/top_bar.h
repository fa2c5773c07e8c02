#pragma once

#include "widgets/kit.h"

class CoinReadout;
class EnergyReadout;

namespace lobby {

// What the player has, along the top edge: coins, power-ups and energy, each of which opens its store, and under the
// energy what a login would bring. Its buttons are items of a menu that it is lent.
class TopBar {
public:
    // The grey band behind it, and behind the rewards that can slide over it.
    static engine::Ref<engine::ColorLayer> makeStrip();

    explicit TopBar(engine::Menu& menu);
    ~TopBar();

    void updateChips();
    void updateEnergyProgress(int extra);  // on top of what the player has
    void showEnergyOffer(bool shown);
    engine::Vec2 energyIconPos() const;

private:
    engine::Ref<CoinReadout> coins_;
    engine::Ref<EnergyReadout> energy_;
    engine::Ref<engine::MenuItem> energyOffer_;
};

}  // namespace lobby
