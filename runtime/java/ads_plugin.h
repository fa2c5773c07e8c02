#pragma once

#include "java/plugin.h"

// The plug-ins that show videos and native ads and connect to the offer wall, and their listener. Main thread only.
namespace engine {

class AdsPlugin;

// The result codes of ads plug-ins. Codes that are not listed here are passed to the listener, too.
enum AdsResult : int {
    AdReceived = 0,
    AdShown = 1,
    AdDismissed = 2,
    AdError = 6,
    OfferWallConnected = 7,
    OfferWallFailed = 8,
    RewardEarned = 9,
    VideoSkipped = 10,
};

class AdsListener {
public:
    virtual void onAdsResult(AdsResult result, const char* message) = 0;
    virtual void onQuobiAdsResult(int /*ad_type*/, AdsResult, const char* /*unit_id*/, const char* /*message*/) {}

protected:
    ~AdsListener() = default;

public:  // The rest of this class is unused so far, but kept for later features.
    virtual void onPlayerGetPoints(AdsPlugin*, int /*points*/) {}
};

class AdsPlugin : public PluginWithListener<AdsListener> {
public:
    static constexpr char kTag[] = "AdsPlugin";
    using PluginWithListener::PluginWithListener;

public:  // The rest of this class is unused so far, but kept for later features.
    void showAds(const TextMap& ad_parameters, int screen_position) const {
        call("showAds", ad_parameters, screen_position);
    }
    void closeAds(const TextMap& ad) const;
};

}  // namespace engine
