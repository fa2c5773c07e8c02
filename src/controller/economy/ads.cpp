/*
 * Connects the ad libraries to the lobby, the configuration and the server. InitAdMob() registers
 * a listener that calls back into this object through RewardedVideoController, and videos are
 * loaded only after that. The ids of the video are read from the current configuration at each
 * use. A reward is requested from the server, and only a failure is shown to the player.
 */
#include "controller/economy/ads.h"

#include "controller/economy/offer_wall_placements.h"
#include "controller/role_includes.h"
#include "platform/deployment_config.h"
#include "platform/log.h"
#include "protocol/store/reward_requests.h"
#include "sdk/tapjoy_handler.h"
#include "sdk/yarvel_ad_mob_listener.h"

using quobi::AdmobHandler;
using quobi::TapjoyHandler;

namespace roles {

// Is registered with the Tapjoy handler exactly as long as it exists. Of the events, only a
// successful connection has an effect: it loads the offers of the energy placement.
class Ads::OfferWallListener final : public quobi::TapjoyListener {
public:
    OfferWallListener() { TapjoyHandler::getInstance()->addListener(this); }
    ~OfferWallListener() { TapjoyHandler::getInstance()->removeListener(this); }

    void onConnectSuccess(const char*) override {
        TapjoyHandler::getInstance()->loadOfferWithPlacementId(kEnergyPlacement);
    }
    void onConnectFail(const char*) override {}
    void onContentReceived(const char*) override {}
    void onContentShown(const char*) override {}
    void onContentDismissed(const char*) override {}
    void onContentShownError(const char*) override {}
};

Ads::Ads(const CommonRoles& commonRoles) : Role(commonRoles) {}

Ads::~Ads() {
    // The handler holds a plain pointer, so the listener must be removed before its memory is
    // freed. The offer wall listener removes itself in its own destructor.
    if (adMobListener_) AdmobHandler::getInstance()->removeListener(adMobListener_.get());
}

void Ads::InitTapjoy() {
    // Created before the parameters are set, so that it is already registered when a connection
    // succeeds.
    if (!offerWallListener_) offerWallListener_ = std::make_unique<OfferWallListener>();
    TapjoyHandler::getInstance()->setParams(quobi::deploymentConfig().text("keys", "offer_wall"), kCoinPlacement, "");
}

void Ads::InitAdMob() {
    // A second listener would free the first one while the handler still points to it.
    if (adMobListener_) return;
    // The base class is private, so the conversion must happen here, inside the class.
    // std::make_unique could not convert `*this` itself.
    RewardedVideoController& controller = *this;
    adMobListener_ = std::make_unique<YarvelAdMobListener>(controller);
    AdmobHandler::getInstance()->addListener(adMobListener_.get());
}

void Ads::loadAdMobAd(const std::string& appId, const std::string& unitId) {
    if (adMobListener_) AdmobHandler::getInstance()->loadVideoAd(appId, unitId);
}

void Ads::loadRewardVideo() {
    if (const auto& video = config_.configValues().rewardedVideoConfig) loadAdMobAd(video->appid, video->unitid);
}

bool Ads::isRewardedVideoLoaded() const {
    const auto& video = config_.configValues().rewardedVideoConfig;
    return video && AdmobHandler::getInstance()->isAdLoaded(video->unitid);
}

void Ads::playLoadedRewardVideo() {
    const auto& video = config_.configValues().rewardedVideoConfig;
    if (video) AdmobHandler::getInstance()->showVideoAd(video->unitid);
}

void Ads::enableRewardedVideoButton() {
    if (LobbyScreen* lobby = screen_.runningLobby()) lobby->enableRewardedVideoButton();
}

void Ads::rewardButtonConfigChange(bool rewardedVideo, bool freeEnergy) {
    if (LobbyScreen* lobby = screen_.runningLobby()) lobby->configureRewardsButtons(rewardedVideo, freeEnergy);
}

std::string Ads::ownPlayerId() const { return me_.myJid(); }

void Ads::getRewardForVideo(const std::string& playerId, const std::string& amount, const std::string& version) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "REWARDED VIDEO", "getRewardForVideo %s playerid  %s amount",
                                        playerId.c_str(), amount.c_str());
    // The callback copies the texts, because the request can outlive the references that were
    // passed in.
    rewardRequests_.Add(RequestOnce<game_tasks::GetRewardForVideoNotifierTask>(
        [=](auto& task, const buzz::Jid& gameServer) { task.sendRewardAmount(gameServer, playerId, amount, version); },
        [this](bool ok, const RewardForVideoStruct&) {
            if (!ok) return onGetRewardForVideoError();
            onGetRewardForVideoSuccess();
        }));
}

void Ads::onGetRewardForVideoError() { dialogs_.showMessageDialogWithTimeout(POPUP_TYPE::Message, "ERROR ", 3); }

}  // namespace roles
