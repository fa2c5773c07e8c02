#pragma once

#include <memory>
#include <string>

#include "controller/role.h"
#include "sdk/video_controller.h"
#include "session/persistent_request.h"

class YarvelAdMobListener;

namespace roles {

// Shows the rewarded video that the configuration names, and connects to the offer wall. The server pays the rewards.
class Ads : private Role, private RewardedVideoController {
public:
    explicit Ads(const CommonRoles& commonRoles);
    ~Ads();

    void InitTapjoy();  // does nothing if Tapjoy is already connecting or connected
    void InitAdMob();   // called at launch

    // These return false or do nothing if the configuration does not name a video.
    bool isRewardedVideoLoaded() const;
    void playLoadedRewardVideo();

private:
    friend class ConfigLoader;  // applies the configuration of the video and of the reward buttons
    void loadAdMobAd(const std::string& appId, const std::string& unitId);
    void rewardButtonConfigChange(bool rewardedVideo, bool freeEnergy);  // updates the lobby, if it is shown

    class OfferWallListener;

    // YarvelAdMobListener calls these.
    std::string ownPlayerId() const override;
    void loadRewardVideo() override;
    void enableRewardedVideoButton() override;
    void getRewardForVideo(const std::string& playerId, const std::string& amount, const std::string& version) override;

    void onGetRewardForVideoSuccess() {}
    void onGetRewardForVideoError();

    PersistentRequests rewardRequests_;
    std::unique_ptr<OfferWallListener> offerWallListener_;
    std::unique_ptr<YarvelAdMobListener> adMobListener_;
};

}  // namespace roles
