#pragma once

#include <string>

#include "java/ads_plugin.h"
#include "sdk/bridge.h"
#include "sdk/facebook_native_ad.h"

namespace quobi {

// Receives native ads on the main thread. If an ad could not be loaded, `ad` contains the error message instead.
class facebookAdsListener {
public:
    virtual void onNativeAdsReceived(FacebookNativeAd ad) = 0;

protected:
    ~facebookAdsListener() = default;
};

// Loads native ads, which the game draws itself. Reports to the ad network when an ad has been seen or tapped.
class FacebookAdHandler final : public engine::AdsListener,
                                public SingleBridge<FacebookAdHandler>,
                                public ListenerList<facebookAdsListener> {
public:
    // Requests an ad, which is then passed to the listeners. Does nothing if `placementId` is empty.
    void getNativeAdsParams(const std::string& placementId);
    void logImpression(const FacebookNativeAd& ad) const;
    void handleclickOnNativeAd(const FacebookNativeAd& ad) const;

    void onAdsResult(engine::AdsResult result, const char* text) override;
    void signalNativeAdsReceived(const FacebookNativeAd& ad) const {
        tell(&facebookAdsListener::onNativeAdsReceived, ad);
    }

private:
    static constexpr char kTag[] = "FacebookAdHandler";

    template <typename... Texts>
    void callOrLog(const char* method, const Texts&... texts) const {
        if (ads_) {
            ads_.call(method, texts...);
        } else {
            log(Log::Error, " Protocol is null");
        }
    }
    static void log(Log::LOGLEVEL level, const char* text) { Log::getInstance()->writeLog(level, kTag, "%s", text); }

    BridgePlugin<engine::AdsPlugin> ads_{"AdsFacebook"};

public:  // The rest of this class is unused so far, but kept for later features.
    void removeNativeAd(const FacebookNativeAd& ad) const { callOrLog("removeNativeAd", ad.adTag); }
    void removeAllNativeAds() const { callOrLog("removeAllNativeAd"); }
    static void destroyInstance() {}
};

}  // namespace quobi
