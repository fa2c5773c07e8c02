#include "sdk/spare/ads_helper.h"

#include <utility>

namespace quobi {
namespace {

constexpr char kTag[] = "AdsHelper";

void log(const char* text) { Log::getInstance()->writeLog(Log::Debug, kTag, "%s", text); }

}  // namespace

AdsHelper::AdsHelper(std::string pluginName) : pluginName_(std::move(pluginName)) { initPlugin(); }

void AdsHelper::initPlugin() {
    if (adsPlugin_) return;
    Log::getInstance()->writeLog(Log::Debug, kTag, "initPlugin protocol == NULL and pluginName is %s",
                                 pluginName_.c_str());
    adsPlugin_.load(kTag, this);
}

void AdsHelper::setBannerAdUnitId(const std::string& id) const {
    if (adsPlugin_) log("setBannerAdUnitId protocol != NULL");
    adsPlugin_.call("setBannerAdUnitId", id);
}

void AdsHelper::setRectangleAdUnitId(const std::string& id) const {
    if (adsPlugin_) log("setRectangleAdunitId protocol != NULL");
    adsPlugin_.call("setrectangleAdUnitId", id);
}

void AdsHelper::addBannerTestDeviceId(const std::string& id) const {
    log(adsPlugin_ ? "addBannerTestDeviceId called" : "setBannerAdUnitId first ");
    adsPlugin_.call("addBannerTestDeviceId", id);
}

void AdsHelper::addRectangleTestDeviceId(const std::string& id) const {
    log(adsPlugin_ ? "addRectangleTestDeviceId called " : "setRectabgleAdUnitId first ");
    adsPlugin_.call("addRectangleTestDeviceId", id);
}

void AdsHelper::addInterstialTestDeviceId(const std::string& id) const {
    log(adsPlugin_ ? "addInterstialTestDeviceId called " : "setInterstialAdUnitId first ");
    adsPlugin_.call("addInterstialTestDeviceId", id);
}

void AdsHelper::onQuobiAdsResult(int adType, engine::AdsResult result, const char* unitId, const char* message) {
    Log::getInstance()->writeLog(Log::Debug, kTag, "onQuobiAdsResult type is %d code is %d unitId is %s and msg is %s",
                                 adType, result, unitId, message);
    switch (result) {
        case engine::AdReceived:
            return signalAdsReceived(adType, unitId, message);
        case engine::AdShown:
            return signalAdsShown(adType, unitId, message);
        case engine::AdDismissed:
            return signalAdsDismissed(adType, unitId, message);
        case engine::AdError:
            return signalAdsShownError(adType, unitId, message);
        default:
            return;
    }
}

}  // namespace quobi
