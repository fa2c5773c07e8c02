#pragma once

#include <map>
#include <memory>
#include <string>

#include "controller/role.h"
#include "sdk/facebook_native_ad.h"

namespace roles {

// Downloads the ad that the play scene shows in place of a question, and the pictures of the ad.
class NativeAds : private Role {
public:
    explicit NativeAds(const CommonRoles& commonRoles);
    ~NativeAds();

    // Returns the id of the only placement of native ads. Pass it as `key` to the functions below.
    static std::string nativeAdPlacementId();

    void listenForNativeAds();  // called at launch
    void getFacebookNativeAdForKey(const std::string& key);

    // Returns a record with `error` set if there is no ad.
    quobi::FacebookNativeAd getNativeAdForKey(const std::string& key) const;
    // Returns false if the current question is an ad whose cover picture has not been downloaded yet.
    bool isAdCoverDownloadedForKey(const std::string& key) const;
    void logAdImpressionFor(const quobi::FacebookNativeAd& ad) const;
    // Opens the advertiser's page. Also notifies the table that the player skips the next game, because they leave the
    // app. Does nothing without an ad or a table.
    void handleAdClickForKey(const std::string& key);

private:
    class AdListener;

    void onNativeAdsReceived(const quobi::FacebookNativeAd& ad);

    std::unique_ptr<AdListener> adListener_;
    std::map<std::string, quobi::FacebookNativeAd> nativeAdsByPlacement_;
};

}  // namespace roles
