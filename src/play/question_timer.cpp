/*
 * Shows a countdown in two ways that run side by side. Engine actions move the bar and the bubble
 * smoothly, while two timers of one second each change the label and play the tick. Both are
 * derived from one deadline on the server's clock, so a restart needs no record of the time that
 * has passed. setDeadline() must come before startTimer(), and both callbacks must be set by then,
 * because calling an empty std::function throws. After a pause, the label notices the gap and
 * restarts the bar.
 */
#include "play/question_timer.h"

#include <algorithm>

#include "controller/base/game_config.h"
#include "controller/game_controller.h"
#include "platform/log.h"
#include "play/notices.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

enum Z { kTrackZ = 2, kBarZ = 3 };

constexpr char kLabelTimer[] = "updateTimerLabel";
constexpr char kClockTimer[] = "increasePitchforClockSound";
constexpr char kTick[] = "sounds/YQ_SD_Questionnaire_Clock_v3.mp3";
constexpr float kWarningSeconds = 5;
// If the label is this many seconds behind the clock, for example after a pause of the program, the bar is updated.
constexpr std::int64_t kPauseThresholdSeconds = 3;

}  // namespace

QuestionTimer::QuestionTimer(Node& layer, Node& board) : layer_(layer) {
    // Created before the background, because its height and content size determine the
    // background's place and size.
    questionTimerBar_ = create<ProgressNode>(Sprite::fromFile("timerfiller.png"));
    const Vec2 middle{board.width() / 2, 0.7f * questionTimerBar_->height()};
    timerBackground_ =
        put(board, makeNineSliceFromFile("timerbg.png", questionTimerBar_->contentSize()), middle, kTrackZ);
    put(board, questionTimerBar_, middle, kBarZ);
    answerTimerBar_ = put(board, create<ProgressNode>(makeSprite("answerfiller.png")), middle, kBarZ);
    answerPopup_ = put(board, makeSprite("answerpop.png"), {}, kBarZ);
    timerPopup_ = put(board, Sprite::fromFile("timerpop.png"), {}, kBarZ);
    timerLabel_ = putInCenter(*timerPopup_, makeLabel("", fonts::kBold, 26, colors::black));
    reset();
}

// The bubble of the answer follows later, because markAnswerTime() copies the visibility of
// timerPopup_.
void QuestionTimer::hide() {
    timerBackground_->setVisible(false);
    questionTimerBar_->setVisible(false);
    answerTimerBar_->setVisible(false);
    timerPopup_->setVisible(false);
}

// Only stores the values. A running label follows at its next tick, but the bar keeps its old
// animation until questionTimerBarActions() runs.
void QuestionTimer::setDeadline(std::int64_t endUtcSeconds, std::int64_t durationSeconds) {
    questionEndUtcSeconds_ = endUtcSeconds;
    questionDurationSeconds_ = durationSeconds;
}

std::int64_t QuestionTimer::secondsLeft() const {
    return questionEndUtcSeconds_ - controller().config().serverTimeSeconds();
}

// Converts a percentage to a point on the track. If the track starts at x = 100 and is 400 wide,
// 25 percent gives x = 200.
Vec2 QuestionTimer::barEdgeAt(float percentage) const {
    const Rect track = timerBackground_->bounds();
    return {track.x + track.width * percentage / 100, timerBackground_->y()};
}

void QuestionTimer::showSeconds(std::int64_t seconds) {
    shownSeconds_ = std::max<std::int64_t>(seconds, 0);
    timerLabel_->setString(std::to_string(shownSeconds_));
    shrinkToWidth(*timerLabel_, 0.8f * timerPopup_->width());
}

void QuestionTimer::startTimer() {
    const std::int64_t left = secondsLeft();
    quobi::Log::getInstance()->writeLog(
        quobi::Log::Debug, kPlayLogTag,
        "Question timeout : %lu :: Time Diff : %d :: Remaining Time : %d   my timeUtc :: %lu",
        static_cast<unsigned long>(questionEndUtcSeconds_), static_cast<int>(controller().config().getTimeDiff()),
        static_cast<int>(left), static_cast<unsigned long>(controller().config().serverTimeSeconds()));
    // A deadline that has passed starts no timers or animations here, so neither callback follows
    // from this call.
    if (left <= 0) return showExpired();
    showSeconds(left);
    playEffect(kTick);
    layer_.schedule(kClockTimer, 1, [this] { increasePitchforClockSound(); });
    questionTimerBarActions();
    layer_.schedule(kLabelTimer, 1, [this] { updateTimerLabel(); });
}

void QuestionTimer::showExpired() {
    showSeconds(0);
    questionTimerBar_->setPercentage(100);
    timerPopup_->setPosition(barEdgeAt(100));
}

// Calculates everything from the current time, so it serves both the start and the correction
// after a pause. The old actions are stopped first, or they would compete with the new ones.
void QuestionTimer::questionTimerBarActions() {
    const float left = std::max(static_cast<float>(secondsLeft()), 0.0f);
    const auto duration = static_cast<float>(questionDurationSeconds_);
    questionTimerBar_->stopActions();
    // With a duration of 20 seconds and 15 left, the bar starts at 25 percent. A duration below 1
    // gives 0 and avoids a division by zero.
    questionTimerBar_->setPercentage(duration < 1 ? 0 : 100 * (duration - left) / duration);
    questionTimerBar_->run(sequence(progressTo(left, 100), call([this] { onBarFull(); })));

    const Action warning = repeatForever(sequence(scaleTo(0.4f, 1.1f), scaleTo(0.4f, 0.9f)));
    timerPopup_->stopActions();
    timerPopup_->setPosition(barEdgeAt(questionTimerBar_->percentage()));
    timerPopup_->run(moveTo(left, barEdgeAt(100)));
    // Runs in parallel with the movement. With 15 seconds left, the bubble starts to pulse after
    // 10 seconds, and with 3 left, at once.
    timerPopup_->run(sequence(wait(std::max(left - kWarningSeconds, 0.0f)), warning));
}

void QuestionTimer::updateTimerLabel() {
    // Tests the number from the previous tick, so the 0 stays visible for a second before
    // onTimeUp. The timer keeps running until stop() removes it.
    if (shownSeconds_ < 1) return onTimeUp();
    const std::int64_t left = secondsLeft();
    // Normally the gap is about 1. If the label shows 20 and only 12 seconds are left, the gap is
    // 8, and the bar jumps ahead.
    if (shownSeconds_ - left >= kPauseThresholdSeconds) {
        quobi::Log::getInstance()->writeLog(quobi::Log::Debug, kPlayLogTag, "TIME diff occurred: %d",
                                            static_cast<int>(shownSeconds_ - left));
        questionTimerBarActions();
    }
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, kPlayLogTag, "TIME : %d", static_cast<int>(left));
    showSeconds(left);
}

void QuestionTimer::increasePitchforClockSound() {
    // The pitch rises from 1 to about 1.1 in ten ticks. stop() sets it back.
    clockPitch_ = static_cast<float>(clockPitch_ + 0.01);
    playEffect(kTick, false, clockPitch_);
}

void QuestionTimer::markAnswerTime() {
    answerPopup_->setPosition(timerPopup_->position());
    answerPopup_->setVisible(timerPopup_->isVisible());
    answerTimerBar_->setPercentage(questionTimerBar_->percentage());
}

void QuestionTimer::stop() {
    clockPitch_ = 1;
    layer_.unschedule(kClockTimer);
    layer_.unschedule(kLabelTimer);
    questionTimerBar_->stopActions();
    timerPopup_->stopActions();
    timerPopup_->setScale(1);  // the warning animation may have changed the scale
}

void QuestionTimer::reset() {
    stop();
    showSeconds(0);
    questionTimerBar_->setPercentage(0);
    answerTimerBar_->setPercentage(0);
    timerPopup_->setPosition(barEdgeAt(0));
    answerPopup_->setVisible(false);
}
