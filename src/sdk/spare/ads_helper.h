#pragma once

#include <string>

#include "java/ads_plugin.h"
#include "sdk/bridge.h"

namespace quobi {

// Receives the events of ads on the main thread. The plug-in defines the numbers for `adType`.
class QuobiAdsListener {
public:
    virtual void onAdsReceived(int adType, const char* unitId, const char* message) = 0;
    virtual void onAdsShown(int adType, const char* unitId, const char* message) = 0;
    virtual void onAdsDismissed(int adType, const char* unitId, const char* message) = 0;
    virtual void onAdsShownError(int adType, const char* unitId, const char* message) = 0;

protected:
    ~QuobiAdsListener() = default;
};

// Shows banners, rectangular ads and full-screen ads of any ad network. The plug-in of the network stays loaded until
// this object is destroyed. The plug-in also defines what the numbers and tables in the parameters mean, and how the
// names of the Java methods are spelled. Main thread only.
class AdsHelper final : public engine::AdsListener, public ListenerList<QuobiAdsListener> {
public:
    using Table = engine::TextMap;

    explicit AdsHelper(std::string pluginName);
    void initPlugin();  // tries again to load the plug-in if it is missing

    void setBannerAdUnitId(const std::string& id) const;
    void addBannerTestDeviceId(const std::string& id) const;
    void cacheBannerAd() const { adsPlugin_.call("cacheBannerAd"); }
    void showCachedBannerAd(const Table& ad, int position, int a, int b) const {
        adsPlugin_.call("showCachedBannerAd", ad, position, a, b);
    }
    void showBannerAd(const Table& ad, int position, int a, int b) const {
        adsPlugin_.call("showBannerAd", ad, position, a, b);
    }
    void showBannerAd() const { adsPlugin_.call("showBannerAd"); }
    void hideBannerAd() const { adsPlugin_.call("hideBannerAd"); }
    void closeBannerAd() const { adsPlugin_.call("closeBannerAds"); }

    void setRectangleAdUnitId(const std::string& id) const;
    void addRectangleTestDeviceId(const std::string& id) const;
    void cacheRectangleAd(int a, int b) const { adsPlugin_.call("cacheRectangleAd", a, b); }
    void showCachedRectangleAd(int a, int b, int c, int d, const Table& ad, int position, int e, int f) const {
        adsPlugin_.call("showCachedRectangleAd", a, b, c, d, ad, position, e, f);
    }
    void showRectangleAd(int a, int b, int c, int d, const Table& ad, int position, int e, int f) const {
        adsPlugin_.call("showRectangleAd", a, b, c, d, ad, position, e, f);
    }
    void showRectangleAd() const { adsPlugin_.call("showRectangleAd"); }
    void hideRectangleAd() const { adsPlugin_.call("hideRectangleAd"); }
    void closeRectangleAd() const { adsPlugin_.call("closeRectangleAds"); }

    void setInterestitialAdUnitId(const std::string& id) const { adsPlugin_.call("setinterestialAdUnitId", id); }
    void addInterstialTestDeviceId(const std::string& id) const;
    void loadInterstitialAd(const std::string& id, const Table& ad) const {
        adsPlugin_.call("loadInterstitialAd", id, ad);
    }
    void showInterstitialAd(const std::string& id) const { adsPlugin_.call("showInterstialAd", id); }

    void showAllAd() const { adsPlugin_.call("showAllAd"); }
    void hideAllAd() const { adsPlugin_.call("hideAllAd"); }
    void closeAllAd() const { adsPlugin_.call("closeAllAd"); }

    void onAdsResult(engine::AdsResult, const char*) override {}  // ignored, because the result does not name the ad
    void onQuobiAdsResult(int adType, engine::AdsResult result, const char* unitId, const char* message) override;

    void signalAdsReceived(int adType, const char* unitId, const char* message) const {
        notifyListeners(&QuobiAdsListener::onAdsReceived, adType, unitId, message);
    }
    void signalAdsShown(int adType, const char* unitId, const char* message) const {
        notifyListeners(&QuobiAdsListener::onAdsShown, adType, unitId, message);
    }
    void signalAdsDismissed(int adType, const char* unitId, const char* message) const {
        notifyListeners(&QuobiAdsListener::onAdsDismissed, adType, unitId, message);
    }
    void signalAdsShownError(int adType, const char* unitId, const char* message) const {
        notifyListeners(&QuobiAdsListener::onAdsShownError, adType, unitId, message);
    }

private:
    const std::string pluginName_;
    PluginHandle<engine::AdsPlugin> adsPlugin_{pluginName_.c_str()};
};

}  // namespace quobi
