#pragma once

#include <cstdint>

#include "widgets/kit.h"

namespace lobby {

// A bar that shows the coins in the pot. A second bar behind it contains the player's ticket cost and bids, but is
// always hidden. The position of this node is the center of the first bar.
class PotBar : public engine::Node {
public:
    struct CoinAmounts {
        std::int64_t pot = 0;
        std::int64_t ownTicketCost = 0;
        std::int64_t ownTotalBid = 0;
    };

    // The new bar is hidden until popIn() shows it.
    PotBar(float width, const CoinAmounts& amounts);

    void popIn();
    float barHeight() const { return potAmountBar_->height(); }
    void shake();
    void slideCostBarDown();

private:
    void addCostBar(const CoinAmounts& amounts);

    engine::Ref<engine::Node> potAmountBar_;
    engine::Ref<engine::Node> costBar_;
};

}  // namespace lobby
