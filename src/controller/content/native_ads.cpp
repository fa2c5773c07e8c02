/*
 * Obtains native ads through the Facebook ad handler and keeps the latest one for the placement,
 * ready to be shown. listenForNativeAds must run before an ad is requested, because the reply
 * arrives through the registered listener and not as a result of the request. The listener passes
 * it to onNativeAdsReceived, which stores the ad and starts to download its pictures. The ad and
 * the setting named after the placement change at different times, so an ad can be found while its
 * cover is still missing.
 */
#include "controller/content/native_ads.h"

#include "controller/role_includes.h"
#include "engine/pictures/texture.h"
#include "platform/deployment_config.h"
#include "platform/device/device_helper.h"
#include "sdk/facebook_ad_handler.h"
#include "table/yarvel_game.h"

using quobi::FacebookAdHandler;
using quobi::FacebookNativeAd;

namespace roles {
namespace {

constexpr char kTag[] = "NATIVEAD";

void logPicture(const char* name, const quobi::FbNativeAdIcon& picture) {
    quobi::Log& log = *quobi::Log::getInstance();
    log.writeLog(quobi::Log::Debug, kTag, "%s Link : %s", name, picture.link.c_str());
    log.writeLog(quobi::Log::Debug, kTag, "%s Url : %s", name, picture.url.c_str());
    log.writeLog(quobi::Log::Debug, kTag, "%s Height : %d", name, picture.height);
    log.writeLog(quobi::Log::Debug, kTag, "%s Width : %d", name, picture.width);
}

void logAd(const FacebookNativeAd& ad) {
    quobi::Log& log = *quobi::Log::getInstance();
    log.writeLog(quobi::Log::Debug, kTag, "TITLE : %s", ad.title.c_str());
    log.writeLog(quobi::Log::Debug, kTag, "Call To : %s", ad.callToAction.c_str());
    log.writeLog(quobi::Log::Debug, kTag, "Body : %s", ad.body.c_str());
    log.writeLog(quobi::Log::Debug, kTag, "Social Context : %s", ad.socialContext.c_str());
    log.writeLog(quobi::Log::Debug, kTag, "Sub Title : %s", ad.subtitle.c_str());
    log.writeLog(quobi::Log::Debug, kTag, "Rating value : %s", ad.rating.value.c_str());
    log.writeLog(quobi::Log::Debug, kTag, "Rating Scale : %s", ad.rating.scale.c_str());
    logPicture("Icon", ad.icon);
    logPicture("Cover Image", ad.coverImage);
    logPicture("Ad Choice", ad.adChoiceIcon);
}

}  // namespace

// The registration with the handler lasts exactly as long as this object. NativeAds owns the
// listener, so destroying NativeAds also ends the registration.
class NativeAds::AdListener final : public quobi::facebookAdsListener {
public:
    explicit AdListener(NativeAds& ads) : ads_(ads) { FacebookAdHandler::getInstance()->addListener(this); }
    ~AdListener() { FacebookAdHandler::getInstance()->removeListener(this); }

    void onNativeAdsReceived(FacebookNativeAd ad) override { ads_.onNativeAdsReceived(ad); }

private:
    NativeAds& ads_;
};

NativeAds::NativeAds(const CommonRoles& commonRoles) : Role(commonRoles) {}
// Defined here, where AdListener is a complete type, because the unique_ptr in the header could
// not delete an incomplete one.
NativeAds::~NativeAds() = default;

std::string NativeAds::nativeAdPlacementId() { return quobi::deploymentConfig().text("keys", "native_ads"); }

void NativeAds::listenForNativeAds() { adListener_ = std::make_unique<AdListener>(*this); }

// Requests a new ad. The setting that is named after the placement's id tells whether the ad's cover picture has been
// downloaded, so this function sets it to false.
void NativeAds::getFacebookNativeAdForKey(const std::string& key) {
    engine::settings().setBool(nativeAdPlacementId(), false);
    FacebookAdHandler::getInstance()->getNativeAdsParams(key);
}

void NativeAds::onNativeAdsReceived(const FacebookNativeAd& ad) {
    const std::string placement = nativeAdPlacementId();
    if (ad.error) {
        // Drops the earlier ad as well, so that getNativeAdForKey returns an error record after a
        // failed request and not an outdated ad.
        nativeAdsByPlacement_.erase(placement);
        quobi::Log::getInstance()->writeLog(quobi::Log::Error, kTag, "ERROR MESSAGE : %s", ad.errorMessage.c_str());
        return;
    }
    logAd(ad);
    nativeAdsByPlacement_.insert_or_assign(placement, ad);
    // The callback holds its own copy of the placement's id, because it can run after this
    // function has returned.
    downloads_.downloadPicture(Downloads::makeUrgentRequest(ad.coverImage.url),
                               [placement](const auto&) { engine::settings().setBool(placement, true); });
    downloads_.prefetch(ad.adChoiceIcon.url);
}

FacebookNativeAd NativeAds::getNativeAdForKey(const std::string& key) const {
    const auto ad = nativeAdsByPlacement_.find(key);
    const bool found = ad != nativeAdsByPlacement_.end();
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, kTag, found ? "Ad found in map" : "Ad not found in map");
    return found ? ad->second : FacebookNativeAd(true, "Ad not loaded");
}

bool NativeAds::isAdCoverDownloadedForKey(const std::string& key) const {
    const YarvelGame* game = table_.currentGame();
    // True means that there is no cover to wait for. Without a game, or with a question of another
    // type than "ad", the setting is not even read. Only an ad question whose setting is still
    // false gives false.
    return !game || game->question().extraQuestionType != "ad" || engine::settings().getBool(key);
}

void NativeAds::logAdImpressionFor(const FacebookNativeAd& ad) const {
    FacebookAdHandler::getInstance()->logImpression(ad);
}

void NativeAds::handleAdClickForKey(const std::string& key) {
    // This is a copy, so the click below still refers to the same ad if the stored one is replaced
    // in the meantime.
    const FacebookNativeAd ad = getNativeAdForKey(key);
    const std::string tableId = table_.currentTableId();
    if (ad.error || tableId.empty()) return;
    engine::settings().setBool(keys::kAutoReplay, false);
    // The table is told before the ad is opened, because opening it takes the player out of the
    // app.
    table_.standUpNextGame(tableId, "offline", quobi::DeviceHelper::getInstance()->getAppVersion());
    FacebookAdHandler::getInstance()->handleclickOnNativeAd(ad);
}

}  // namespace roles
