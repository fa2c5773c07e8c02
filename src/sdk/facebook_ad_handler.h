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
                                public SdkSingleton<FacebookAdHandler>,
                                public ListenerList<facebookAdsListener> {
public:
    // Requests an ad for the listeners. Does nothing if `placementId` is empty or the plug-in is missing.
    void getNativeAdsParams(const std::string& placementId);
    void logImpression(const FacebookNativeAd& ad) const;
    void handleclickOnNativeAd(const FacebookNativeAd& ad) const;

    void onAdsResult(engine::AdsResult result, const char* text) override;
    void signalNativeAdsReceived(const FacebookNativeAd& ad) const {
        notifyListeners(&facebookAdsListener::onNativeAdsReceived, ad);
    }

private:
    static constexpr char kTag[] = "FacebookAdHandler";

    template <typename... Texts>
    void callPlugin(const char* method, const Texts&... texts) const {
        if (adsPlugin_) {
            adsPlugin_.call(method, texts...);
        } else {
            log(Log::Error, " Protocol is null");
        }
    }
    static void log(Log::LOGLEVEL level, const char* text) { Log::getInstance()->writeLog(level, kTag, "%s", text); }

    PluginHandle<engine::AdsPlugin> adsPlugin_{"AdsFacebook"};

public:  // The rest of this class is unused so far, but kept for later features.
    void removeNativeAd(const FacebookNativeAd& ad) const { callPlugin("removeNativeAd", ad.adTag); }
    void removeAllNativeAds() const { callPlugin("removeAllNativeAd"); }
    static void destroyInstance() {}
};

}  // namespace quobi
