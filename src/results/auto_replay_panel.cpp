/*
 * Lays out a check box, two lines of text and a countdown. The constructor only builds the nodes;
 * start() must follow, because it applies the saved choice and schedules updateTimer(). Each
 * update calculates the remaining time again from the server's clock, so delayed updates cause no
 * lasting error. Switching by code goes through autoReplayCheckbox() just like a tap, so the
 * setting, the texts and the owner stay in step.
 */
#include "results/auto_replay_panel.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "controller/base/current_table.h"
#include "controller/base/game_config.h"
#include "controller/game_controller.h"
#include "platform/settings_keys.h"
#include "widgets/kit.h"
#include "widgets/players/current_game.h"

using namespace engine;

namespace {

// Shorter than a second, so that the number changes soon after a full second has passed.
constexpr float kUpdateInterval = 0.1f;  // time between two updates, in seconds
constexpr float kMargin = 16;

CheckBoxPictures checkBoxPictures() {
    const auto ticked = [] { return makeSprite("yq_win_autoreplay_checked.png"); };
    return {makeSprite("yq_win_autoreplay_box.png"), ticked(), ticked(), ticked(), ticked()};
}

}  // namespace

AutoReplayPanel::AutoReplayPanel(double nextGameStartUtcSeconds, Callbacks callbacks)
    : nextGameStartUtcSeconds_(nextGameStartUtcSeconds), callbacks_(std::move(callbacks)) {
    const auto board = makeSprite("yq_win_autoreplay_bg.png");
    setContentSize(board->contentSize());
    setAnchor({0.5f, 0.5f});
    putInCenter(*this, board);
    // The vertical center of the area above the board's thick lower edge.
    const float middle = height() / 2 + 2;

    autoReplayCheckBox_ = create<CheckBox>(checkBoxPictures(), [this](CheckBox&, bool on) { autoReplayCheckbox(on); });
    put(*this, autoReplayCheckBox_, {kMargin + autoReplayCheckBox_->width() / 2, middle});

    const float left = autoReplayCheckBox_->bounds().right() + 20;
    autoReplayTitleLabel_ = putLeftAligned(*this, makeLabel("", fonts::kBold, 20, colors::black), {left, middle + 14});
    autoReplayHintLabel_ = putLeftAligned(*this, makeLabel("", fonts::kMedium, 20, colors::black), {left, middle - 14});
    // Must come after the check box and both labels have been created, because it uses all three.
    updateTitleAndHint();

    const auto timer = makeSprite("yq_win_autoreplaytimer.png");
    timer->setScale(0.9f);
    put(*this, timer, {width() - timer->width() / 2 - 2, middle});
    countdownLabel_ = put(*timer, makeLabel("0", fonts::kBold, 36), timer->at(0.5f, 0.67f));
    put(*timer, makeLabel("Sec", fonts::kBold, 24), timer->at(0.5f, 0.25f));
}

void AutoReplayPanel::start() {
    if (hasSeat() && GetAutoReplayTimeOut() > 0) {
        showSecondsLeft();
        schedule(&AutoReplayPanel::updateTimer, kUpdateInterval);
    } else {
        // Hides the panel without calling onCountdownEnded, which only updateTimer() does.
        setVisible(false);
    }
    // Runs even if the panel has just been hidden, so onSwitched still reports a saved "on". A
    // saved "off" is not reported.
    if (settings().getBool(keys::kAutoReplay)) switchAutoReplayOn();
}

void AutoReplayPanel::switchAutoReplayOn() {
    // The box must be selected first: autoReplayCheckbox() saves its argument, but the texts
    // follow the state of the box.
    autoReplayCheckBox_->setSelected(true);
    autoReplayCheckbox(true);
}

int AutoReplayPanel::GetAutoReplayTimeOut() const {
    // Rounds up, so that 0 appears only when the time is over: 4.2 seconds left give 5, and 0.3
    // give 1.
    const double secondsLeft = std::ceil(nextGameStartUtcSeconds_ - controller().config().exactServerTimeSeconds());
    // A start time in the past gives 0. The limits are applied before the cast, because converting
    // a double that does not fit into an int is undefined.
    return static_cast<int>(std::clamp<double>(secondsLeft, 0, std::numeric_limits<int>::max()));
}

void AutoReplayPanel::autoReplayCheckbox(bool selected) {
    settings().setBool(keys::kAutoReplay, selected);
    updateTitleAndHint();
    callbacks_.onSwitched(selected);
}

void AutoReplayPanel::updateTitleAndHint() {
    autoReplayTitleLabel_->setString(isAutoReplayOn() ? "Auto Replay Is Active." : "Auto Replay Is Disabled.");
    autoReplayHintLabel_->setString(isAutoReplayOn() ? "Next Round Will Start In" : "Turn Auto Replay On.");
}

void AutoReplayPanel::showSecondsLeft() {
    countdownLabel_->setString(std::to_string(GetAutoReplayTimeOut()));
    shrinkToWidth(*countdownLabel_, 0.85f * countdownLabel_->parent()->width());
}

void AutoReplayPanel::updateTimer() {
    if (hasSeat() && GetAutoReplayTimeOut() > 0) return showSecondsLeft();
    // The timer stops first, so the callback runs only once and finds isCountingDown() false. The
    // callback comes last because it may remove the panel; no member may be used after it.
    unschedule(&AutoReplayPanel::updateTimer);
    setVisible(false);
    callbacks_.onCountdownEnded();
}
