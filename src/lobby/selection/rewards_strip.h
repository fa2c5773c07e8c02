#pragma once

#include "widgets/kit.h"

namespace lobby {

// The two ways to free energy, asking friends and watching a video, on a band that rests above the screen and can
// slide down over the top bar. A touch elsewhere sends it back.
class RewardsStrip : public engine::Node {
public:
    RewardsStrip();

    void freeRewardsButtonSelector();  // in, or else out
    void putAway();                    // at once

    void configureRewardsButtons(bool video, bool freeEnergy);
    void enableRewardedVideoButton() { videoButton_->setEnabled(true); }

private:
    void arrange(bool video, bool freeEnergy, float marginShare);
    void acceptTouches();
    void slideTo(float y);

    engine::Ref<engine::MenuItem> freeEnergyButton_;
    engine::Ref<engine::MenuItem> videoButton_;
};

}  // namespace lobby
