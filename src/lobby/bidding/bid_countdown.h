#pragma once

#include <cstdint>
#include <functional>

#include "widgets/kit.h"

namespace lobby {

// The band below the header, with a text about the bidding and a ring that counts down the seconds. Add it at the
// origin of the lobby's layer, because it places its parts at positions on the screen.
class BidCountdown : public engine::Node {
public:
    // `onLastSecond` is called repeatedly while the countdown shows 1 or 0.
    explicit BidCountdown(std::function<void()> onLastSecond);

    // Restarts the countdown with a new end time, as measured by monotonicSeconds(). If this time has passed, hides the
    // ring.
    void resyncBiddingProgressTimer(std::int64_t biddingEndTimeSeconds);
    void hideBiddingTimer();

private:
    void addCaption(engine::Node& captionBackground);
    std::int64_t GetBiddingTimeOut() const;
    void biddingTimerScheduler();
    void updateRing();
    void stopTimer();

    std::function<void()> onLastSecond_;
    engine::Ref<engine::Node> timerBackground_;
    engine::Ref<engine::ProgressNode> progressRing_;
    engine::Ref<QuobiLabel> secondsLabel_;
    std::int64_t biddingEndTimeSeconds_ = 0;
    std::int64_t countdownSeconds_ = 0;  // the whole duration of the countdown
};

}  // namespace lobby
