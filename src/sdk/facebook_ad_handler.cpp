#include "sdk/facebook_ad_handler.h"

#include "platform/text/json_helper.h"

namespace quobi {

void FacebookAdHandler::getNativeAdsParams(const std::string& placementId) {
    log(4, "getNativeAdsParams called");
    if (placementId.empty() || !ads_.load(kTag, this)) return;
    log(4, "getNativeAdsParams protocol != NULL");
    ads_.call("getNativeAdsParams", placementId);
}

void FacebookAdHandler::logImpression(const FacebookNativeAd& ad) const {
    if (ads_) log(1, "logImpression called");
    callOrLog("logImpression", ad.adTag);
}

void FacebookAdHandler::handleclickOnNativeAd(const FacebookNativeAd& ad) const {
    if (ads_) log(1, " handleclickOnNativeAd called");
    callOrLog("handleclick", ad.adTag);
}

void FacebookAdHandler::onAdsResult(engine::AdsResult result, const char* text) {
    log(4, "onAdsResult called ");
    if (result == engine::AdError) return signalNativeAdsReceived({true, text});
    if (result != engine::AdReceived) return;
    const rapidjson::Document json = readJson(text);
    const bool isAd = !json.HasParseError() && json.IsObject();
    signalNativeAdsReceived(isAd ? FacebookNativeAd(false, text) : FacebookNativeAd(true, "json Error"));
}

}  // namespace quobi
