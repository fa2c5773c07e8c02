#pragma once

#include "engine/scene/layer.h"
#include "widgets/readouts/coin_display.h"
#include "widgets/readouts/energy_bar.h"

// Shows coins and energy at the top of the result screen. It does not react to taps.
class TopBar : public engine::Layer {
public:
    TopBar();

    void updateChips();
    engine::Vec2 coinTarget() const { return coinDisplay_->coinWorldPosition(); }
    float bottomEdge() const { return coinDisplay_->bounds().y; }

private:
    engine::Ref<CoinDisplay> coinDisplay_;
    engine::Ref<EnergyBar> energyBar_;

public:  // The rest of this class is unused so far, but kept for later features.
    // Opens the energy store if `sender` is the energy bar, otherwise the coin store.
    void shopButtonSelector(const engine::Node& sender) const;
};
