/*
 * Runs a countdown that reads the clock in each frame instead of counting down by itself.
 * resyncBiddingProgressTimer() stores the end time and schedules biddingTimerScheduler(), which
 * updates the label and the ring and reports the last second through the callback. Once the end
 * time has passed, the scheduler unschedules itself and the ring shrinks and fades.
 */
#include "lobby/bidding/bid_countdown.h"

#include <cmath>

#include "lobby/lobby_kit.h"
#include "widgets/panels/title_bar.h"

using namespace engine;

namespace lobby {

BidCountdown::BidCountdown(std::function<void()> onLastSecond) : onLastSecond_(std::move(onLastSecond)) {
    const float width = visibleSize().width;
    const auto captionBackground = makeNineSlice("yq_ui_bidding_textbg.png", {width, 0});
    put(*this, captionBackground, {width / 2, TitleBar::positionAtTopOfScreen().y - captionBackground->height() / 2});

    timerBackground_ = put(*this, makeSprite("yq_ui_bidding_Bgtimer.png"), {0.9f * width, captionBackground->y() + 2});
    progressRing_ = create<ProgressNode>(makeSprite("yq_ui_bidding_fillertimer.png"), ProgressNode::Shape::Ring);
    putInCenter(*timerBackground_, progressRing_);
    secondsLabel_ = putInCenter(*timerBackground_, makeLabel("", fonts::kBold, 35));
    // Must come after the timer is placed, because addCaption() reads the timer's position to find
    // the room for the text.
    addCaption(*captionBackground);
}

void BidCountdown::addCaption(Node& captionBackground) {
    const float room = timerBackground_->bounds().x;
    if (const std::string& text = config().minimumBid; !text.empty()) {
        const auto caption = makeParagraph(text, fonts::kBold, 25, colors::black, room - 40);
        put(captionBackground, caption, {room / 2, timerBackground_->y() - captionBackground.bounds().y});
        // A text that wraps to more lines than the band can hold is shrunk to stay inside it.
        if (caption->height() > captionBackground.height()) fitInto(*caption, {room, captionBackground.height() - 8});
        return;
    }
    const auto first = makeLabel("Questions Will Be Asked From ", fonts::kBold, 25, colors::black);
    put(captionBackground, first,
        {captionBackground.width() / 2, captionBackground.height() - 5 - first->height() / 2});
    putBelow(*first, makeLabel("TOP 3 BID CATEGORIES", fonts::kBold, 35, colors::black), 0);
}

void BidCountdown::resyncBiddingProgressTimer(std::int64_t biddingEndTimeSeconds) {
    biddingEndTimeSeconds_ = biddingEndTimeSeconds;
    const std::int64_t left = GetBiddingTimeOut();
    if (left < 0) return hideBiddingTimer();

    // An earlier stopTimer() may have left the timer shrunk and transparent, or may still be
    // animating it. Without these resets, a restarted countdown would stay hidden or vanish.
    timerBackground_->stopActions();
    timerBackground_->setScale(1);
    timerBackground_->setOpacity(255);
    countdownSeconds_ = left;
    // Runs in each frame, so that the ring moves smoothly, and the bids are sent at the start of the last second.
    schedule(&BidCountdown::biddingTimerScheduler, 0);
    // Shows the new time at once instead of in the next frame. This can already call onLastSecond_
    // if at most one second is left.
    biddingTimerScheduler();
}

std::int64_t BidCountdown::GetBiddingTimeOut() const { return biddingEndTimeSeconds_ - monotonicSeconds(); }

void BidCountdown::biddingTimerScheduler() {
    const std::int64_t left = GetBiddingTimeOut();
    if (left < 0) return hideBiddingTimer();
    secondsLabel_->setString(std::to_string(left));
    updateRing();
    // The receiver must tolerate repeated calls. BiddingPage does so by clearing isBiddingOpen_ in
    // the first one.
    if (left <= 1) onLastSecond_();
}

// The ring starts at as many percent as there are seconds, and is full at the end of the countdown. This uses the clock
// instead of an action, because actions pause while the app is in the background.
void BidCountdown::updateRing() {
    // Uses fractions of a second, because the whole seconds of GetBiddingTimeOut() would make the
    // ring jump.
    const double secondsLeft =
        static_cast<double>(biddingEndTimeSeconds_) - static_cast<double>(talk_base::Time()) / 1000;
    const auto duration = static_cast<double>(countdownSeconds_);
    const double shareLeft = secondsLeft > 0 ? secondsLeft / duration : 0;
    // With a duration of 20 and 10 seconds left, the share is 0.5 and the ring stands at 60
    // percent.
    progressRing_->setPercentage(static_cast<float>(std::lerp(100, duration, shareLeft)));
}

void BidCountdown::hideBiddingTimer() {
    unschedule(&BidCountdown::biddingTimerScheduler);
    stopTimer();
}

void BidCountdown::stopTimer() {
    timerBackground_->stopActions();
    timerBackground_->run(parallel(scaleTo(0.5f, 0), fadeOut(1)));
}

}  // namespace lobby
