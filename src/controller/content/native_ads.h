#pragma once

#include <map>
#include <memory>
#include <string>

#include "controller/role.h"
#include "sdk/facebook_native_ad.h"

namespace roles {

// Downloads the ad that the play scene shows in place of a question, with its pictures. Stores the ad by its placement.
class NativeAds : private Role {
public:
    explicit NativeAds(const Basics& basics);
    ~NativeAds();

    // Returns the only placement that the game uses. Pass it as `key` to the functions below.
    static std::string nativeAdPlacement();

    void listenForNativeAds();  // called at launch
    void getFacebookNativeAdForKey(const std::string& key);

    // Returns a record with `error` set if there is no ad.
    quobi::FacebookNativeAd getNativeAdForKey(const std::string& key) const;
    // Also returns true if the current question is not an ad.
    bool isAdCoverDownloadedForKey(const std::string& key) const;
    void logAdImpressionFor(const quobi::FacebookNativeAd& ad) const;
    // Opens the advertiser's page. Takes the player out of the next game, because they leave the application.
    void handleAdClickForKey(const std::string& key);

private:
    class Listener;

    void onNativeAdsReceived(const quobi::FacebookNativeAd& ad);

    std::unique_ptr<Listener> listener_;
    std::map<std::string, quobi::FacebookNativeAd> nativeAds_;
};

}  // namespace roles
