#pragma once

#include <functional>

#include "engine/widgets/check_box.h"
#include "widgets/kit/quobi_label.h"

// The tick for "stay for the next game", remembered from game to game, and the seconds until that game begins. It
// reads them from the clock, so time spent in the background counts too. It goes when they are over, or when the player
// has lost the seat in that game. Placed by its middle.
class AutoReplayPanel : public engine::Node {
public:
    struct Callbacks {
        std::function<void(bool on)> switched;
        std::function<void()> ended;  // once; it may remove the panel
    };
    // The deadline is in seconds since 1970, by the server's clock.
    AutoReplayPanel(double deadline, Callbacks tell);

    // Takes the remembered choice and begins to count; after the deadline it only hides.
    void start();
    bool isCounting() const { return isScheduled(&AutoReplayPanel::updateTimer); }
    bool isOn() const { return autoReplayCheckBox_->isSelected(); }
    void switchOn();

private:
    int GetAutoReplayTimeOut() const;
    void autoReplayCheckbox(bool selected);
    void showChoice();
    void showSecondsLeft();
    void updateTimer();

    double autoReplayDeadline_;
    Callbacks tell_;
    engine::Ref<engine::CheckBox> autoReplayCheckBox_;
    engine::Ref<QuobiLabel> autoReplayTitleLabel_;
    engine::Ref<QuobiLabel> autoReplayHintLabel_;
    engine::Ref<QuobiLabel> countdownLabel_;
};
