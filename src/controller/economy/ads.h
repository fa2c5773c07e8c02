#pragma once

#include <memory>
#include <string>

#include "controller/role.h"
#include "sdk/video_controller.h"
#include "session/insistence.h"

class YarvelAdMobListener;

namespace roles {

// Ways to earn something: the rewarded video that the configuration names, and the offer wall. The reward itself comes
// from the server.
class Ads : private Role, private RewardedVideoController {
public:
    explicit Ads(const Basics& basics);
    ~Ads();

    void InitTapjoy();  // at launch, and whenever the network is back
    void InitAdMob();   // at launch

    // Without a video in the configuration these do nothing.
    bool isRewardedVideoLoaded() const;
    void playLoadedRewardVideo();

private:
    friend class Configuring;  // the configuration names the video, and the lobby's buttons for rewards
    void loadAdMobAd(const std::string& appId, const std::string& unitId);
    void rewardButtonConfigChange(bool rewardedVideo, bool freeEnergy);  // tells the lobby, when it runs

    class OfferWallListener;

    // What the listener of the ads asks for.
    std::string ownPlayerId() const override;
    void loadRewardVideo() override;
    void enableRewardedVideoButton() override;
    void getRewardForVideo(const std::string& playerId, const std::string& amount, const std::string& version) override;

    void onGetRewardForVideoSuccess() {}
    void onGetRewardForVideoError();

    Insistences rewardRequests_;
    std::unique_ptr<OfferWallListener> offerWallListener_;
    std::unique_ptr<YarvelAdMobListener> adMobListener_;
};

}  // namespace roles
