/*
 * Passes the results of the ad plug-in on to the registered listeners. The constructor loads the
 * plug-in with this object as its receiver, and onAdsResult then turns each known code into one
 * signal. A failed load is only logged.
 */
#include "sdk/admob_handler.h"

namespace quobi {
namespace {

constexpr char kTag[] = "AdmobHandler";

}  // namespace

AdmobHandler::AdmobHandler() {
    if (!adsPlugin_.load(kTag, this))
        Log::getInstance()->writeLog(Log::Error, kTag, "Problem in loading %s PlugIn", "AdsAdmob");
}

void AdmobHandler::onAdsResult(engine::AdsResult result, const char* message) {
    Log::getInstance()->writeLog(Log::Debug, kTag, "onAdsResult code is %d and msg is %s", result, message);
    switch (result) {
        case engine::AdReceived:
            return signalAdsReceived(message);
        case engine::AdShown:
            return signalAdsShown(message);
        case engine::AdDismissed:
            return signalAdsDismissed(message);
        case engine::AdError:
            return signalAdsShownError(message);
        // For this code the message holds the amount of the reward.
        case engine::RewardEarned:
            return signalAdRewarded(message);
        // Other codes appear in the log but reach no listener.
        default:
            return;
    }
}

}  // namespace quobi
