#pragma once

#include <cstdint>

#include "widgets/kit/quobi_label.h"

// The bar in the energy store that counts down to the next free energy, or says why it does not. Placed by its middle.
class RefillCountdown : public engine::Node {
public:
    RefillCountdown(float screenWidth, std::int64_t refillTime);

    // In seconds since 1970; 0 when none is known.
    void setRemainingTime(std::int64_t refillTime);
    std::int64_t secondsLeft() const;  // never below 0

    // Shows the time now, and again every second until it has run out.
    void updateTimer();
    void stopTimer() { unschedule(&RefillCountdown::energyTimeScheduler); }

private:
    void energyTimeScheduler();
    // Also switches the bar between the countdown and a message, for which the text is empty.
    std::string getRemainingTimeInString(std::int64_t seconds);

    std::int64_t refillTime_ = 0;
    engine::Ref<engine::Node> countdown_;
    engine::Ref<QuobiLabel> countdownLabel_;
    engine::Ref<QuobiLabel> fullMessageLabel_;
};
