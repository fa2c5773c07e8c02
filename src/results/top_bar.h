#pragma once

#include "engine/scene/layer.h"
#include "widgets/readouts/coin_readout.h"
#include "widgets/readouts/energy_readout.h"

// Coins and energy along the top of the result screen. They only show.
class TopBar : public engine::Layer {
public:
    TopBar();

    void updateChips();
    engine::Vec2 coinTarget() const { return coins_->coinInWorld(); }
    float lowerEdge() const { return coins_->bounds().y; }

private:
    engine::Ref<CoinReadout> coins_;
    engine::Ref<EnergyReadout> energy_;

public:  // Spare: nothing calls these.
    // To the store of the one that was tapped.
    void shopButtonSelector(const engine::Node& sender) const;
};
