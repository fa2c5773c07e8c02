/*
 * Computes the seconds left from a stored refill time and the server's clock, so the display does
 * not drift with the timer's ticks. Setting the time restarts a one-second timer, and each tick
 * shows either the countdown or a message. The timer stops at 0, and setting a new time starts it
 * again.
 */
#include "store/parts/refill_countdown.h"

#include <algorithm>

#include "controller/base/game_config.h"
#include "controller/game_controller.h"
#include "store/rules/countdowns.h"
#include "widgets/kit.h"
#include "widgets/readouts/energy_bar.h"

using namespace engine;

namespace {
constexpr float kGap = 10;
}

RefillCountdown::RefillCountdown(float screenWidth, std::int64_t refillServerTime) {
    const auto bar = makeNineSlice("yq_ui_shop_timer_left.png", {0.7f * screenWidth, 0});
    setAnchor({0.5f, 0.5f});
    setContentSize(bar->contentSize());
    putInCenter(*this, bar);

    // These parts share one parent, so that a message can hide them together.
    countdownNode_ = put(*this, create<Node>());
    const auto one = putLeftAligned(*countdownNode_, makeLabel("1", fonts::kBold, 25), {2 * kGap, height() / 2});
    putBeside(*one, makeLabel("FREE ENERGY IN", fonts::kBold, 25), Side::Right, kGap);
    const auto dial = makeNineSlice("yq_ui_shop_timer_right.png", {0.3f * screenWidth, height()});
    put(*countdownNode_, dial, {width() - dial->width() / 2, height() / 2});
    countdownLabel_ = putInCenter(*dial, makeLabel("", fonts::kBold, 18, colors::black));

    messageLabel_ = putInCenter(*this, makeLabel("", fonts::kMedium, 30));
    // Comes last, because it updates the labels and countdownNode_ at once.
    setRemainingTime(refillServerTime);
}

void RefillCountdown::setRemainingTime(std::int64_t refillServerTime) {
    refillServerTime_ = std::max<std::int64_t>(refillServerTime, 0);
    updateTimer();
}

std::int64_t RefillCountdown::secondsUntilRefill() const {
    // With a refill at 1000 and the clock at 940, this is 60. At 1010, or with an unknown time of
    // 0, it is 0.
    return std::max<std::int64_t>(refillServerTime_ - controller().config().serverTimeSeconds(), 0);
}

void RefillCountdown::updateTimer() {
    // Stopping first avoids a second timer. The update must follow schedule(), because it stops
    // the timer if no time is left.
    stopTimer();
    schedule(&RefillCountdown::energyTimeScheduler, 1);
    energyTimeScheduler();
}

void RefillCountdown::energyTimeScheduler() {
    countdownLabel_->setString(getRemainingTimeInString(secondsUntilRefill()));
    if (secondsUntilRefill() == 0) stopTimer();
}

std::string RefillCountdown::getRemainingTimeInString(std::int64_t seconds) {
    const std::string message = refillMessage(seconds, EnergyLevel::ofOwnPlayer());
    messageLabel_->setString(message);
    countdownNode_->setVisible(message.empty());
    return message.empty() ? formatRefillTime(seconds) : "";
}
