#include "lobby/bidding/bid_countdown.h"

#include "lobby/lobby_kit.h"
#include "widgets/panels/title_bar.h"

using namespace engine;

namespace lobby {

BidCountdown::BidCountdown(std::function<void()> onLastSecond) : onLastSecond_(std::move(onLastSecond)) {
    const float width = visibleSize().width;
    const auto band = makeNineSlice("yq_ui_bidding_textbg.png", {width, 0});
    put(*this, band, {width / 2, TitleBar::topOfScreen().y - band->height() / 2});

    plate_ = put(*this, makeSprite("yq_ui_bidding_Bgtimer.png"), {0.9f * width, band->y() + 2});
    ring_ = create<ProgressNode>(makeSprite("yq_ui_bidding_fillertimer.png"), ProgressNode::Shape::Ring);
    putInMiddle(*plate_, ring_);
    seconds_ = putInMiddle(*plate_, makeLabel("", fonts::kBold, 35));
    addCaption(*band);
}

void BidCountdown::addCaption(Node& band) {
    const float room = plate_->bounds().x;
    if (const std::string& text = config().minimumBid; !text.empty()) {
        const auto caption = makeParagraph(text, fonts::kBold, 25, colors::black, room - 40);
        put(band, caption, {room / 2, plate_->y() - band.bounds().y});
        if (caption->height() > band.height()) fitInto(*caption, {room, band.height() - 8});
        return;
    }
    const auto first = makeLabel("Questions Will Be Asked From ", fonts::kBold, 25, colors::black);
    put(band, first, {band.width() / 2, band.height() - 5 - first->height() / 2});
    putBelow(*first, makeLabel("TOP 3 BID CATEGORIES", fonts::kBold, 35, colors::black), 0);
}

void BidCountdown::resyncBiddingProgressTimer(std::int64_t biddingEndTime) {
    biddingEndTime_ = biddingEndTime;
    const std::int64_t left = GetBiddingTimeOut();
    if (left < 0) return hideBiddingTimer();

    plate_->stopActions();
    plate_->setScale(1);
    plate_->setOpacity(255);
    ring_->stopActions();
    ring_->setPercentage(static_cast<float>(left));
    ring_->run(progressTo(static_cast<float>(left), 100));
    // Checks the time ten times a second, so that the bids are sent at the start of the last second and not near its
    // end.
    schedule(&BidCountdown::biddingTimerScheduler, 0.1f);
    biddingTimerScheduler();
}

std::int64_t BidCountdown::GetBiddingTimeOut() const { return biddingEndTime_ - steadySeconds(); }

void BidCountdown::biddingTimerScheduler() {
    const std::int64_t left = GetBiddingTimeOut();
    if (left < 0) return hideBiddingTimer();
    seconds_->setString(std::to_string(left));
    if (left <= 1) onLastSecond_();
}

void BidCountdown::hideBiddingTimer() {
    unschedule(&BidCountdown::biddingTimerScheduler);
    stopTimer();
}

void BidCountdown::stopTimer() {
    plate_->stopActions();
    plate_->run(together(scaleTo(0.5f, 0), fadeOut(1)));
}

}  // namespace lobby
