/*
 * Shows a ring that fills over the total time and a number of seconds until the end time, which a
 * timer refreshes each second until the badge shrinks and fades away.
 */
#include "play/spare/relearning_badge.h"

#include "controller/base/game_config.h"
#include "controller/game_controller.h"
#include "widgets/kit.h"

using namespace engine;

RelearningBadge::RelearningBadge(const TableRelearning& times) : endTime_(times.relearningUtcTime) {
    badge_ = put(*this, makeNineSlice("yq_ui_bidding_Bgtimer.png"));
    auto filler = create<ProgressNode>(makeSprite("yq_ui_bidding_fillertimer.png"), ProgressNode::Shape::Ring);
    putInMiddle(*badge_, filler)->run(progressTo(static_cast<float>(times.relearningTotalTime), 100));
    seconds_ = putInMiddle(*badge_, makeLabel(std::to_string(times.relearningTotalTime), fonts::kBold, 35));
    schedule(&RelearningBadge::relearningTimerScheduler, 1);
}

void RelearningBadge::relearningTimerScheduler() {
    // Derived from the end time at each tick, not counted down, so a late tick leaves no lasting
    // error.
    const std::int64_t left = endTime_ - controller().config().secondsNow();
    seconds_->setString(left >= 0 ? std::to_string(left) : "-ve");
    if (left >= 0) return;
    badge_->run(together(scaleTo(0.5f, 0), fadeOut(1)));
    unschedule(&RelearningBadge::relearningTimerScheduler);
}
