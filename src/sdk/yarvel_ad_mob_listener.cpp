#include "sdk/yarvel_ad_mob_listener.h"

#include "platform/device/device_helper.h"

namespace {

constexpr char kTag[] = "REWARDED VIDEO";

}  // namespace

void YarvelAdMobListener::onRewardedAdsReceived(const char* message) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, kTag, "onRewardedAdsReceived %s ", message);
    controller_.enableRewardedVideoButton();
}

void YarvelAdMobListener::onRewardedAdsShown(const char* message) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "REWARDED_VIDEO", "onRewardedAdsShown %s ", message);
}

void YarvelAdMobListener::onRewardedAdsDismissed(const char* message) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, kTag, "onRewardedAdsDismissed %s ", message);
    controller_.loadRewardVideo();
}

void YarvelAdMobListener::onRewardedAdsShownError(const char* message) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, kTag, "onRewardedAdsShownError %s ", message);
}

void YarvelAdMobListener::onRewardedAdsRewarded(const char* reward) {
    const std::string player = controller_.ownPlayerId();
    if (player.empty()) return;
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, kTag, "onRewardedAdsRewarded %s mineinfo ", reward);
    controller_.getRewardForVideo(player, reward, quobi::DeviceHelper::getInstance()->getAppVersion());
}
