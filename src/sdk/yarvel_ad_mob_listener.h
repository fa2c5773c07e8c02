#pragma once

#include "sdk/admob_handler.h"
#include "sdk/video_controller.h"

// Lets the player watch one rewarded video after the other, and claims what they have earned.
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
