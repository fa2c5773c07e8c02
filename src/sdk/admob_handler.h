#pragma once

#include <string>

#include "java/ads_plugin.h"
#include "sdk/bridge.h"

namespace quobi {

// Receives the events of rewarded videos on the main thread. `message` is a text from the ad network. `reward` is the
// amount of the reward.
class RewardVideoAdListener {
public:
    virtual void onRewardedAdsReceived(const char* message) = 0;
    virtual void onRewardedAdsShown(const char* message) = 0;
    virtual void onRewardedAdsDismissed(const char* message) = 0;
    virtual void onRewardedAdsShownError(const char* message) = 0;
    virtual void onRewardedAdsRewarded(const char* reward) = 0;

protected:
    ~RewardVideoAdListener() = default;
};

// Loads and shows videos for which the player gets a reward. Does nothing if the plug-in is missing at the first use.
class AdmobHandler final : public engine::AdsListener,
                           public SdkSingleton<AdmobHandler>,
                           public ListenerList<RewardVideoAdListener> {
public:
    AdmobHandler();

    void loadVideoAd(const std::string& appId, const std::string& unitId) const {
        adsPlugin_.call("loadVideoAd", appId, unitId);
    }
    void showVideoAd(const std::string& unitId) const { adsPlugin_.call("showVideoAd", unitId); }
    bool isAdLoaded(const std::string& unitId) const { return adsPlugin_.call<bool>("isAdLoaded", unitId); }

    void onAdsResult(engine::AdsResult result, const char* message) override;

    void signalAdsReceived(const char* message) const {
        notifyListeners(&RewardVideoAdListener::onRewardedAdsReceived, message);
    }
    void signalAdsShown(const char* message) const {
        notifyListeners(&RewardVideoAdListener::onRewardedAdsShown, message);
    }
    void signalAdsDismissed(const char* message) const {
        notifyListeners(&RewardVideoAdListener::onRewardedAdsDismissed, message);
    }
    void signalAdsShownError(const char* message) const {
        notifyListeners(&RewardVideoAdListener::onRewardedAdsShownError, message);
    }
    void signalAdRewarded(const char* reward) const {
        notifyListeners(&RewardVideoAdListener::onRewardedAdsRewarded, reward);
    }

private:
    PluginHandle<engine::AdsPlugin> adsPlugin_{"AdsAdmob"};
    engine::TextMap bannerParameters_;

public:  // The rest of this class is unused so far, but kept for later features.
    void ShowAds(int position, int type, int size);
    void closeAds() const;
    void setAdUnitId(const std::string& id) const;
    void addTestDeviceId(const std::string& id) const;
    void setUserId(const std::string& id) const { adsPlugin_.call("setUserId", id); }
    void showBannerAd() const { adsPlugin_.call("showBannerAd"); }
    void hideBannerAd() const { adsPlugin_.call("hideBannerAd"); }
    void showAllAd() const { adsPlugin_.call("showAllAd"); }
    void hideAllAd() const { adsPlugin_.call("hideAllAd"); }
    void closeAllAd() const { adsPlugin_.call("closeAllAd"); }
};

}  // namespace quobi
