#pragma once

#include <string>

#include "java/ads_plugin.h"
#include "sdk/bridge.h"
#include "sdk/facebook_native_ad.h"

namespace quobi {

// Called on the main thread; an ad that could not be had comes as an error record.
class facebookAdsListener {
public:
    virtual void onNativeAdsReceived(FacebookNativeAd ad) = 0;

protected:
    ~facebookAdsListener() = default;
};

// Fetches ads that the game draws itself, and tells their network when they are seen and tapped.
class FacebookAdHandler final : public engine::AdsListener,
                                public SingleBridge<FacebookAdHandler>,
                                public ListenerList<facebookAdsListener> {
public:
    // The answer goes to the listeners. Without a place in deployment.ini there are no ads.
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

public:  // Spare: nothing calls these.
    void removeNativeAd(const FacebookNativeAd& ad) const { callOrLog("removeNativeAd", ad.adTag); }
    void removeAllNativeAds() const { callOrLog("removeAllNativeAd"); }
    static void destroyInstance() {}
};

}  // namespace quobi
