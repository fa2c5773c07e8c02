#pragma once

#include <cstdint>
#include <functional>

#include "engine/pictures/nine_slice.h"
#include "engine/pictures/progress_node.h"
#include "engine/text/label.h"

// The countdown along the foot of the board: a bar, a bubble with the seconds that rides on its edge, a ticking clock,
// and a second bar that keeps the moment of the player's answer.
class QuestionTimer {
public:
    // Its nodes hang on the board; its timers run on the scene's layer.
    QuestionTimer(engine::Node& layer, engine::Node& board);

    std::function<void()> barFull;
    std::function<void()> timeUp;  // a second after it has shown 0

    // For a game without a clock.
    void hide();

    // The end is in seconds since 1970 by the server's clock.
    void setDeadline(std::int64_t endTime, std::int64_t duration);
    void startTimer();
    void markAnswer();
    // Everything stays where it is, and may start again.
    void stop();
    // Stops, and goes back to the left end.
    void reset();

private:
    std::int64_t secondsLeft() const;
    void showSeconds(std::int64_t seconds);
    void questionTimerBarActions();
    void updateTimerLabel();
    void increasePitchforClockSound();
    engine::Vec2 edgeAt(float percentage) const;

    engine::Node& layer_;
    engine::Ref<engine::NineSlice> timerBackground_;
    engine::Ref<engine::ProgressNode> questionTimerBar_;
    engine::Ref<engine::ProgressNode> answerTimerBar_;
    engine::Ref<engine::Sprite> answerPopup_;
    engine::Ref<engine::Sprite> timerPopup_;
    engine::Ref<engine::Label> timerLabel_;

    std::int64_t questionEndTime_ = 0;
    std::int64_t questionDuration_ = 0;
    std::int64_t shownSeconds_ = 0;
    float clockPitch_ = 1;
};
