#pragma once

#include <cstdint>
#include <functional>

#include "engine/pictures/nine_slice.h"
#include "engine/pictures/progress_node.h"
#include "engine/text/label.h"

// The countdown at the bottom of the board. It has a bar, a bubble that shows the seconds at the end of the bar, and a
// ticking sound. A second bar marks the time at which the player has answered.
class QuestionTimer {
public:
    // Adds its nodes to `board`, and runs its timers on `layer`.
    QuestionTimer(engine::Node& layer, engine::Node& board);

    std::function<void()> onBarFull;
    std::function<void()> onTimeUp;  // one second after the countdown has reached 0

    // Hides the countdown for the rest of the game.
    void hide();

    // `endUtcSeconds` is measured on the server's clock.
    void setDeadline(std::int64_t endUtcSeconds, std::int64_t durationSeconds);
    void startTimer();
    void showExpired();
    void markAnswerTime();
    // Stops the countdown, and leaves the bar as it is. startTimer() continues with the time that remains until the
    // deadline.
    void stop();
    // Stops the countdown and moves the bar back to its left end.
    void reset();

private:
    std::int64_t secondsLeft() const;
    void showSeconds(std::int64_t seconds);
    void questionTimerBarActions();
    void updateTimerLabel();
    void increasePitchforClockSound();
    engine::Vec2 barEdgeAt(float percentage) const;

    engine::Node& layer_;
    engine::Ref<engine::NineSlice> timerBackground_;
    engine::Ref<engine::ProgressNode> questionTimerBar_;
    engine::Ref<engine::ProgressNode> answerTimerBar_;
    engine::Ref<engine::Sprite> answerPopup_;
    engine::Ref<engine::Sprite> timerPopup_;
    engine::Ref<engine::Label> timerLabel_;

    std::int64_t questionEndUtcSeconds_ = 0;
    std::int64_t questionDurationSeconds_ = 0;
    std::int64_t shownSeconds_ = 0;
    float clockPitch_ = 1;
};
