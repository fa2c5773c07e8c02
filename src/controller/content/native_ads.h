#pragma once

#include <map>
#include <memory>
#include <string>

#include "controller/role.h"
#include "sdk/facebook_native_ad.h"

namespace roles {

// The ad that the play scene shows in place of a question: fetched ahead with its pictures, and kept by its placement.
class NativeAds : private Role {
public:
    explicit NativeAds(const Basics& basics);
    ~NativeAds();

    // The one placement there is: the key for all below.
    static std::string nativeAdPlacement();

    void listenForNativeAds();  // at launch
    void getFacebookNativeAdForKey(const std::string& key);

    // An error record when there is none.
    quobi::FacebookNativeAd getNativeAdForKey(const std::string& key) const;
    // Also true while the question is no ad.
    bool isAdCoverDownloadedForKey(const std::string& key) const;
    void logAdImpressionFor(const quobi::FacebookNativeAd& ad) const;
    // The player leaves for the advertiser, and so sits out the next game.
    void handleAdClickForKey(const std::string& key);

private:
    class Listener;

    void onNativeAdsReceived(const quobi::FacebookNativeAd& ad);

    std::unique_ptr<Listener> listener_;
    std::map<std::string, quobi::FacebookNativeAd> nativeAds_;
};

}  // namespace roles
