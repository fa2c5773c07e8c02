#include "sdk/facebook_ad_handler.h"

#include "platform/text/json_helper.h"

namespace quobi {

void FacebookAdHandler::getNativeAdsParams(const std::string& placementId) {
    log(Log::Debug, "getNativeAdsParams called");
    if (placementId.empty() || !ads_.load(kTag, this)) return;
    log(Log::Debug, "getNativeAdsParams protocol != NULL");
    ads_.call("getNativeAdsParams", placementId);
}

void FacebookAdHandler::logImpression(const FacebookNativeAd& ad) const {
    if (ads_) log(Log::Error, "logImpression called");
    callOrLog("logImpression", ad.adTag);
}

void FacebookAdHandler::handleclickOnNativeAd(const FacebookNativeAd& ad) const {
    if (ads_) log(Log::Error, " handleclickOnNativeAd called");
    callOrLog("handleclick", ad.adTag);
}

void FacebookAdHandler::onAdsResult(engine::AdsResult result, const char* text) {
    log(Log::Debug, "onAdsResult called ");
    if (result == engine::AdError) return signalNativeAdsReceived({true, text});
    if (result != engine::AdReceived) return;
    const rapidjson::Document json = readJson(text);
    const bool isAd = !json.HasParseError() && json.IsObject();
    signalNativeAdsReceived(isAd ? FacebookNativeAd(false, text) : FacebookNativeAd(true, "json Error"));
}

}  // namespace quobi
