#pragma once

#include <functional>

#include "engine/widgets/check_box.h"
#include "widgets/kit/quobi_label.h"

// Lets the player stay at the table for the next game, and counts down the seconds until that game begins. The choice
// is saved in the settings. When the lobby opens, auto replay is switched on again. The countdown uses the clock, so it
// includes time that the game spends in the background. The panel hides when the time is over, or when the player has
// lost the seat in the next game. Its anchor is its center.
class AutoReplayPanel : public engine::Node {
public:
    struct Callbacks {
        std::function<void(bool on)> onSwitched;
        // Called once when the countdown has ended or the player has lost the seat. May remove the panel.
        std::function<void()> onCountdownEnded;
    };
    // `nextGameStartUtcSeconds` is a time on the server's clock.
    AutoReplayPanel(double nextGameStartUtcSeconds, Callbacks callbacks);

    // Applies the saved choice and starts the countdown. If the next game should already have started, or the player
    // has no seat in it, hides the panel instead of counting.
    void start();
    bool isCountingDown() const { return isScheduled(&AutoReplayPanel::updateTimer); }
    bool isAutoReplayOn() const { return autoReplayCheckBox_->isSelected(); }
    void switchAutoReplayOn();

private:
    int GetAutoReplayTimeOut() const;
    void autoReplayCheckbox(bool selected);
    void updateTitleAndHint();
    void showSecondsLeft();
    void updateTimer();

    double nextGameStartUtcSeconds_;
    Callbacks callbacks_;
    engine::Ref<engine::CheckBox> autoReplayCheckBox_;
    engine::Ref<QuobiLabel> autoReplayTitleLabel_;
    engine::Ref<QuobiLabel> autoReplayHintLabel_;
    engine::Ref<QuobiLabel> countdownLabel_;
};
