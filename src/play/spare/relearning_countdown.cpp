/*
 * Draws a countdown that starts with the total time, then follows the distance to the end time
 * once a second, and stops its timer when that time is past.
 */
#include "play/spare/relearning_countdown.h"

#include "controller/base/game_config.h"
#include "controller/game_controller.h"
#include "widgets/kit.h"

using namespace engine;

RelearningCountdown::RelearningCountdown(const RelearningTimeLimit& times) : endTime_(times.relearningUtcTime) {
    badge_ = put(*this, makeNineSlice("yq_ui_bidding_Bgtimer.png"));
    auto filler = create<ProgressNode>(makeSprite("yq_ui_bidding_fillertimer.png"), ProgressNode::Shape::Ring);
    putInCenter(*badge_, filler)->run(progressTo(static_cast<float>(times.relearningTotalTime), 100));
    seconds_ = putInCenter(*badge_, makeLabel(std::to_string(times.relearningTotalTime), fonts::kBold, 35));
    schedule(&RelearningCountdown::relearningTimerScheduler, 1);
}

void RelearningCountdown::relearningTimerScheduler() {
    const std::int64_t left = endTime_ - controller().config().serverTimeSeconds();
    seconds_->setString(left >= 0 ? std::to_string(left) : "-ve");
    // Zero still counts as running: with 0 left the label reads "0", and a later tick, at -1,
    // starts the closing animation.
    if (left >= 0) return;
    badge_->run(parallel(scaleTo(0.5f, 0), fadeOut(1)));
    unschedule(&RelearningCountdown::relearningTimerScheduler);
}
