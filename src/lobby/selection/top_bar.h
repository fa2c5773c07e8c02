#pragma once

#include "widgets/kit.h"

class CoinDisplay;
class EnergyBar;

namespace lobby {

// The bar along the top edge. It shows the player's coins and energy, and a button for power-ups. A tap on one of them
// opens its store. A bubble below the energy shows the reward for a login. The buttons are added to the caller's menu.
class TopBar {
public:
    // Creates the grey background for the top bar and for the rewards strip.
    static engine::Ref<engine::ColorLayer> makeBackground();

    explicit TopBar(engine::Menu& menu);
    ~TopBar();

    void updateChips();
    void updateEnergyProgress(int extra);  // shows the player's energy plus `extra`
    void setLoginRewardVisible(bool shown);
    engine::Vec2 energyIconWorldPosition() const;

private:
    engine::Ref<CoinDisplay> coinDisplay_;
    engine::Ref<EnergyBar> energyBar_;
    engine::Ref<engine::MenuItem> loginRewardButton_;
};

}  // namespace lobby
