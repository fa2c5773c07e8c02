#include "sdk/quobi_video_ads_handler.h"

#include "platform/text/json_helper.h"
#include "platform/web/web_manager.h"

namespace quobi {
namespace {

constexpr char kTag[] = "QuobiVideoAdsHandler";
constexpr char kUrl[] = "video_url";
constexpr char kMessage[] = "message";
constexpr std::uint64_t kSecondsToKeepVideos = 100 * 60 * 60;

}  // namespace

QuobiVideoAdsHandler::QuobiVideoAdsHandler() {
    if (!adsPlugin_.load(kTag, this))
        Log::getInstance()->writeLog(Log::Debug, kTag, "Problem in loading %s PlugIn", "QuobiVideoAds");
}

void QuobiVideoAdsHandler::loadAd(const std::string& data) {
    const std::string url = getUrlFromVideoData(data);
    if (!isAdLoaded(url)) fetchAdFromUrl(url);
}

bool QuobiVideoAdsHandler::isAdLoaded(const std::string& url) const {
    const auto found = isDownloadedByUrl_.find(url);
    const bool isLoaded = found != isDownloadedByUrl_.end() && found->second;
    Log::getInstance()->writeLog(Log::Debug, kTag, "isAdLoaded %d", isLoaded);
    return isLoaded;
}

void QuobiVideoAdsHandler::fetchAdFromUrl(const std::string& url) {
    WebManager::getInstance()->getWebPage(
        {.url = url, .ttl = kSecondsToKeepVideos, .callback = [this, url](const QbResponse& response) {
             const bool isReady = isDownloadedByUrl_[url] = !response.error && !response.body().empty();
             onAdsResult(isReady ? engine::AdReceived : engine::AdError,
                         getJsonString(isReady ? url : response.errorText, kMessage).c_str());
         }});
}

void QuobiVideoAdsHandler::showAd(const std::string& data, const std::string& extra) {
    const std::string url = getUrlFromVideoData(data);
    if (!isAdLoaded(url)) return onAdsResult(engine::AdError, getJsonString("Ad is not loaded", kMessage).c_str());
    adsPlugin_.call("showAd", getJsonString(data, kUrl), getPathForUrl(url), extra);
    removeAd(url);
}

void QuobiVideoAdsHandler::removeAd(const std::string& url) {
    Log::getInstance()->writeLog(Log::Debug, kTag, "RemoveAd called for url %s", url.c_str());
    if (isDownloadedByUrl_.erase(url) != 0)
        Log::getInstance()->writeLog(Log::Debug, kTag, "Ad Removed for url %s", url.c_str());
}

std::string QuobiVideoAdsHandler::getUrlFromVideoData(const std::string& data) {
    const rapidjson::Document json = parseJson(data);
    return json.HasParseError() ? data : readTextMember(json, kUrl);
}

std::string QuobiVideoAdsHandler::getJsonString(const std::string& value, const char* key) {
    if (!parseJson(value).HasParseError()) return value;
    rapidjson::Document json(rapidjson::kObjectType);
    JsonHelper::getInstance()->addParamToJson({.document = &json, .name = key, .text = value});
    const std::string text = JsonHelper::getInstance()->getJsonString(json);
    Log::getInstance()->writeLog(Log::Debug, kTag, "JSON string is %s", text.c_str());
    return text;
}

std::string QuobiVideoAdsHandler::getPathForUrl(const std::string& url) {
    return WebManager::getInstance()->getCompleteFileName(url);
}

void QuobiVideoAdsHandler::onAdsResult(engine::AdsResult result, const char* json) {
    Log::getInstance()->writeLog(Log::Debug, kTag, "onAdsResult %s", json);
    const rapidjson::Document document = parseJson(json);
    const VideoResult video{readTextMember(document, kMessage), readTextMember(document, "videoWatchTime")};
    switch (result) {
        case engine::AdReceived:
            return signalAdsReceived(video);
        case engine::AdDismissed:
            return signalAdsDismissed(video);
        case engine::AdError:
            return signalAdsError(video);
        case engine::VideoSkipped:
            return signalAdsSkipped(video);
        default:
            return;
    }
}

}  // namespace quobi
