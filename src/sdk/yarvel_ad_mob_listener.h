#pragma once

#include "sdk/admob_handler.h"
#include "sdk/video_controller.h"

// Calls the controller when a rewarded video has been loaded or closed, and when the player has earned a reward.
class YarvelAdMobListener final : public quobi::RewardVideoAdListener {
public:
    explicit YarvelAdMobListener(RewardedVideoController& controller) : controller_(controller) {}

    void onRewardedAdsReceived(const char* message) override;
    void onRewardedAdsShown(const char* message) override;
    void onRewardedAdsDismissed(const char* message) override;
    void onRewardedAdsShownError(const char* message) override;
    void onRewardedAdsRewarded(const char* reward) override;

private:
    RewardedVideoController& controller_;
};
