#pragma once

#include "widgets/kit.h"

namespace lobby {

// The two buttons for free energy: inviting friends and watching a video. Their strip is hidden above the screen, and
// can slide down over the top bar. A touch beside the strip hides it again.
class RewardsStrip : public engine::Node {
public:
    RewardsStrip();

    void freeRewardsButtonSelector();  // slides the strip in or out
    void hideWithoutAnimation();

    void configureRewardsButtons(bool video, bool freeEnergy);
    void enableRewardedVideoButton() { videoButton_->setEnabled(true); }

private:
    void arrangeButtons(bool isVideoShown, bool isFreeEnergyShown, float marginFraction);
    void acceptTouches();
    void slideTo(float y);

    engine::Ref<engine::MenuItem> freeEnergyButton_;
    engine::Ref<engine::MenuItem> videoButton_;
};

}  // namespace lobby
