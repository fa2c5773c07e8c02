#pragma once

#include <cstdint>

#include "widgets/kit.h"

namespace lobby {

// A bar that shows the coins in the pot. A second bar behind it contains the player's ticket cost and bids, but is
// always hidden. The position of this node is the center of the first bar.
class PotBar : public engine::Node {
public:
    struct Amounts {
        std::int64_t pot = 0;
        std::int64_t ownTicketCost = 0;
        std::int64_t ownBids = 0;
    };

    // The new bar is hidden until popIn() shows it.
    PotBar(float width, const Amounts& amounts);

    void popIn();
    float barHeight() const { return bar_->height(); }
    void shake();
    void lowerDropBar();

private:
    void addDropBar(const Amounts& amounts);

    engine::Ref<engine::Node> bar_;
    engine::Ref<engine::Node> dropBar_;
};

}  // namespace lobby
