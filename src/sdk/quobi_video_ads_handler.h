#pragma once

#include <map>
#include <string>

#include "java/ads_plugin.h"
#include "sdk/bridge.h"

namespace quobi {

struct VideoResult {
    std::string message;         // URL of a loaded video, otherwise a status or error text
    std::string videoWatchTime;  // in the format of the plug-in; unused so far
};

// Receives the events of videos on the main thread. The listener may be called before QuobiVideoAdsHandler::loadAd() or
// showAd() returns.
class QuobiVideoAdsListener {
public:
    virtual void onAdsReceived(VideoResult result) = 0;
    virtual void onAdsDismissed(VideoResult result) = 0;
    virtual void onAdsSkipped(VideoResult result) = 0;
    virtual void onAdsError(VideoResult result) = 0;

protected:
    ~QuobiVideoAdsListener() = default;
};

// Downloads the videos of questions, and shows them through a Java plug-in. `data` is the URL of a video, or a JSON
// object with the URL as "video_url" and further values for the plug-in.
class QuobiVideoAdsHandler final : public engine::AdsListener,
                                   public SdkSingleton<QuobiVideoAdsHandler>,
                                   public ListenerList<QuobiVideoAdsListener> {
public:
    QuobiVideoAdsHandler();

    void loadAd(const std::string& data);
    bool isAdLoaded(const std::string& url) const;
    // Shows a loaded video. To show the same video again, load it again first.
    void showAd(const std::string& data, const std::string& extra);
    void hideAd() const { adsPlugin_.call("hideAd"); }
    void removeAd(const std::string& url);

    static std::string getUrlFromVideoData(const std::string& data);
    // Returns a JSON object with this key and value. If `value` is already JSON, returns it unchanged.
    static std::string getJsonString(const std::string& value, const char* key);
    static std::string getPathForUrl(const std::string& url);

    void onAdsResult(engine::AdsResult result, const char* json) override;

    void signalAdsReceived(const VideoResult& result) const {
        notifyListeners(&QuobiVideoAdsListener::onAdsReceived, result);
    }
    void signalAdsDismissed(const VideoResult& result) const {
        notifyListeners(&QuobiVideoAdsListener::onAdsDismissed, result);
    }
    void signalAdsSkipped(const VideoResult& result) const {
        notifyListeners(&QuobiVideoAdsListener::onAdsSkipped, result);
    }
    void signalAdsError(const VideoResult& result) const {
        notifyListeners(&QuobiVideoAdsListener::onAdsError, result);
    }

private:
    void fetchAdFromUrl(const std::string& url);

    PluginHandle<engine::AdsPlugin> adsPlugin_{"QuobiVideoAds"};
    std::map<std::string, bool> isDownloadedByUrl_;  // true if the video with this URL has been downloaded

public:  // The rest of this class is unused so far, but kept for later features.
    void loadAdFromUnitId(const std::string& unitId) const { adsPlugin_.call("loadAdFromUnitId", unitId); }
    void showAdFromUnitId(const std::string& unitId, const std::string& extra) const {
        adsPlugin_.call("showAdFromUnitId", unitId, extra);
    }
};

}  // namespace quobi
