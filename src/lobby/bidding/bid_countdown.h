#pragma once

#include <cstdint>
#include <functional>

#include "widgets/kit.h"

namespace lobby {

// The band below the header, with a text about the bidding and a ring that counts down the seconds. It sets its own
// position.
class BidCountdown : public engine::Node {
public:
    // `onLastSecond` is called repeatedly, starting one second before the end of the bidding.
    explicit BidCountdown(std::function<void()> onLastSecond);

    // Starts the countdown again with a new end time, as measured by monotonicSeconds().
    void resyncBiddingProgressTimer(std::int64_t biddingEndTimeSeconds);
    void hideBiddingTimer();

private:
    void addCaption(engine::Node& captionBackground);
    std::int64_t GetBiddingTimeOut() const;
    void biddingTimerScheduler();
    void stopTimer();

    std::function<void()> onLastSecond_;
    engine::Ref<engine::Node> timerBackground_;
    engine::Ref<engine::ProgressNode> progressRing_;
    engine::Ref<QuobiLabel> secondsLabel_;
    std::int64_t biddingEndTimeSeconds_ = 0;
};

}  // namespace lobby
