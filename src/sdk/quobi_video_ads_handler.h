#pragma once

#include <map>
#include <string>

#include "java/ads_plugin.h"
#include "sdk/bridge.h"

namespace quobi {

struct VideoResult {
    std::string message;         // the address of a video that is ready
    std::string videoWatchTime;  // as the player gives it
};

// Called on the main thread, also from inside a call of the handler.
class QuobiVideoAdsListener {
public:
    virtual void onAdsReceived(VideoResult result) = 0;
    virtual void onAdsDismissed(VideoResult result) = 0;
    virtual void onAdsSkipped(VideoResult result) = 0;
    virtual void onAdsError(VideoResult result) = 0;

protected:
    ~QuobiVideoAdsListener() = default;
};

// The videos of questions, and own ads: fetched ahead of time, then shown by the Java side's player. Video data is
// the address of the video, or a JSON object with the address as "video_url" and more for the player.
class QuobiVideoAdsHandler final : public engine::AdsListener,
                                   public SingleBridge<QuobiVideoAdsHandler>,
                                   public ListenerList<QuobiVideoAdsListener> {
public:
    QuobiVideoAdsHandler();

    void loadAd(const std::string& data);
    bool isAdLoaded(const std::string& url) const;
    // Once; then the video must be loaded again.
    void showAd(const std::string& data, const std::string& extra);
    void hideAd() const { ads_.call("hideAd"); }
    void removeAd(const std::string& url);

    static std::string getUrlFromVideoData(const std::string& data);
    static std::string getJsonString(const std::string& value, const char* key);  // JSON stays what it is
    static std::string getPathForUrl(const std::string& url);

    void onAdsResult(engine::AdsResult result, const char* json) override;

    void signalAdsReceived(const VideoResult& result) const { tell(&QuobiVideoAdsListener::onAdsReceived, result); }
    void signalAdsDismissed(const VideoResult& result) const { tell(&QuobiVideoAdsListener::onAdsDismissed, result); }
    void signalAdsSkipped(const VideoResult& result) const { tell(&QuobiVideoAdsListener::onAdsSkipped, result); }
    void signalAdsError(const VideoResult& result) const { tell(&QuobiVideoAdsListener::onAdsError, result); }

private:
    void fetchAdFromUrl(const std::string& url);

    BridgePlugin<engine::AdsPlugin> ads_{"QuobiVideoAds"};
    std::map<std::string, bool> videos_;  // by address: whether the download has succeeded

public:  // Spare: nothing calls these.
    void loadAdFromUnitId(const std::string& unitId) const { ads_.call("loadAdFromUnitId", unitId); }
    void showAdFromUnitId(const std::string& unitId, const std::string& extra) const {
        ads_.call("showAdFromUnitId", unitId, extra);
    }
};

}  // namespace quobi
