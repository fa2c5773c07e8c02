/*
 * Passes ad requests, impressions and taps to the Java plug-in, and turns its answers into
 * FacebookNativeAd objects for the listeners. Only getNativeAdsParams loads the plug-in, so it
 * must come first: before that, an impression or a tap just logs an error. The answers arrive in
 * onAdsResult, which delivers failures to the same listener method as ads.
 */
#include "sdk/facebook_ad_handler.h"

#include "platform/text/json_helper.h"

namespace quobi {

void FacebookAdHandler::getNativeAdsParams(const std::string& placementId) {
    log(Log::Debug, "getNativeAdsParams called");
    if (placementId.empty() || !adsPlugin_.load(kTag, this)) return;
    log(Log::Debug, "getNativeAdsParams protocol != NULL");
    adsPlugin_.call("getNativeAdsParams", placementId);
}

void FacebookAdHandler::logImpression(const FacebookNativeAd& ad) const {
    if (adsPlugin_) log(Log::Error, "logImpression called");
    callPlugin("logImpression", ad.adTag);
}

void FacebookAdHandler::handleclickOnNativeAd(const FacebookNativeAd& ad) const {
    if (adsPlugin_) log(Log::Error, " handleclickOnNativeAd called");
    callPlugin("handleclick", ad.adTag);
}

void FacebookAdHandler::onAdsResult(engine::AdsResult result, const char* text) {
    log(Log::Debug, "onAdsResult called ");
    if (result == engine::AdError) return signalNativeAdsReceived({true, text});
    // Results other than an error or a received ad do not reach the listeners.
    if (result != engine::AdReceived) return;
    const rapidjson::Document json = parseJson(text);
    // The constructor of FacebookNativeAd does not check the text it parses. Anything but a JSON
    // object, such as "[]", therefore becomes an error ad here.
    const bool isAd = !json.HasParseError() && json.IsObject();
    signalNativeAdsReceived(isAd ? FacebookNativeAd(false, text) : FacebookNativeAd(true, "json Error"));
}

}  // namespace quobi
