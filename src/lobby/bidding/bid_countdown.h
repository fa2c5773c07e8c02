#pragma once

#include <cstdint>
#include <functional>

#include "widgets/kit.h"

namespace lobby {

// The band under the header that says what the bidding is about, and the ring on it that counts its seconds. It places
// itself.
class BidCountdown : public engine::Node {
public:
    // `onLastSecond` is told at every tick from one second before the end up to the end.
    explicit BidCountdown(std::function<void()> onLastSecond);

    // Counts to this time, in seconds of talk_base::Time, whatever it counted to before.
    void resyncBiddingProgressTimer(std::int64_t biddingEndTime);
    void hideBiddingTimer();

private:
    void addCaption(engine::Node& band);
    std::int64_t GetBiddingTimeOut() const;
    void biddingTimerScheduler();
    void stopTimer();

    std::function<void()> onLastSecond_;
    engine::Ref<engine::Node> plate_;
    engine::Ref<engine::ProgressNode> ring_;
    engine::Ref<QuobiLabel> seconds_;
    std::int64_t biddingEndTime_ = 0;
};

}  // namespace lobby
