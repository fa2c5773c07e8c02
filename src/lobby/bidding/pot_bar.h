#pragma once

#include <cstdint>

#include "widgets/kit.h"

namespace lobby {

// What the table plays for. Behind it lies a drop bar with the player's own share, which is not shown for now. It has
// no size: its position is the middle of the bar.
class PotBar : public engine::Node {
public:
    struct Amounts {
        std::int64_t pot = 0;
        std::int64_t ownTicketCost = 0;
        std::int64_t ownBids = 0;
    };

    // Hidden, until it pops into view.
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
