#pragma once

#include <cstdint>

#include "widgets/kit/quobi_label.h"

// A bar in the energy store. It counts down to the next free energy, or shows a message if there is no countdown. Its
// anchor is its center.
class RefillCountdown : public engine::Node {
public:
    RefillCountdown(float screenWidth, std::int64_t refillServerTime);

    // `refillServerTime` is a time on the server's clock, or 0 if the time is unknown.
    void setRemainingTime(std::int64_t refillServerTime);
    std::int64_t secondsUntilRefill() const;  // never negative

    // Shows the remaining time now, and updates it every second until it is 0.
    void updateTimer();
    void stopTimer() { unschedule(&RefillCountdown::energyTimeScheduler); }

private:
    void energyTimeScheduler();
    // Returns the remaining time as text, and shows the countdown. If there is a message instead of a countdown, shows
    // the message and returns an empty string.
    std::string getRemainingTimeInString(std::int64_t seconds);

    std::int64_t refillServerTime_ = 0;
    engine::Ref<engine::Node> countdownNode_;
    engine::Ref<QuobiLabel> countdownLabel_;
    engine::Ref<QuobiLabel> messageLabel_;
};
