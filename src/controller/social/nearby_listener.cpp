#include "controller/social/nearby_listener.h"

#include "controller/role_body.h"
#include "controller/social/nearby.h"

namespace roles {
namespace {

quobi::Log& log() { return *quobi::Log::getInstance(); }

}  // namespace

NearbyListener::NearbyListener(const Basics& basics, Nearby& nearby) : Role(basics), nearby_(nearby) {
    NearbyHandler::getInstance()->addListener(this);
}

NearbyListener::~NearbyListener() { NearbyHandler::getInstance()->removeListener(this); }

void NearbyListener::onSubscribeResult(const char*, const char*, const char* text) {
    nearby_.nearbyMessageRecvd(text);
    log().writeLog(quobi::Log::Error, "NearbyListener::onSubscribeResult", "Message received successfully: %s", text);
}

void NearbyListener::onPublisherLost(const char*, const char*, const char* text) {
    log().writeLog(quobi::Log::Error, "NearbyListener::onPublisherLost",
                   "Publish lost message received successfully: %s", text);
    nearby_.nearbyMessageLost(text);
}

void NearbyListener::onNearbyConnectSuccess() {
    quobi::logLine("NearbyListener::onNearbyConnectSuccess", "Nearby connected successfully!!");
}

void NearbyListener::onNearbyConnectionDenied() {
    nearby_.isToBePublished_ = false;
    dialogs_.showMessageDialogWithTimeout(POPUP_TYPE::Message, "NEARBY PERMISSION DENIED", 2);
    nearby_.disableOrEnableSearchNearbyBtn(true);
    tickCheckBox(false, "NearbyListener::onNearbyConnectionDenied");
}

void NearbyListener::onSubcribeSuccess() { nearby_.onSearchBegun(); }

void NearbyListener::onPublishSuccess() {
    constexpr char kTag[] = "NearbyListener:: onPublishSuccess";
    quobi::logLine(kTag, "Nearby publish success");
    // The player may have left the party while the service was connecting or asking for permission.
    if (!nearby_.isToBePublished_) return nearby_.nearbyActions(NEARBY_ACTIONS::StopPublish);
    banners_.showNotificationMessage("Party has been broadcasted successfully", 3, false);
    quobi::logLine(kTag, "Nearby android");
    engine::settings().setBool(keys::kNearbyCheckBox, true);
    tickCheckBox(true, kTag);
}

void NearbyListener::onStopPublishSuccess() {
    engine::settings().setBool(keys::kNearbyCheckBox, false);
    if (!nearby_.resumePublishing()) tickCheckBox(false, "NearbyListener:: onStopPublishSuccess");
}

void NearbyListener::tickCheckBox(bool ticked, const char* logTag) {
    if (screen_.runningLobby()) {
        quobi::logLine(logTag, " Found Parallax OBJ");
        nearby_.deselectParallaxCheckBox(ticked);
    } else {
        quobi::logLine(logTag, " Found Gameplay OBJ");
        nearby_.deselctGameplayCheckBox(ticked);
    }
}

void NearbyListener::onPublishFailure() {
    log().writeLog(quobi::Log::Info, "NearbyListener:: onPublishFailure", "nearby PublishFailure inside Android ");
    nearby_.tellOfNearbyFailure();
}

void NearbyListener::onSubscribeFailure() {
    log().writeLog(quobi::Log::Info, "NearbyListener:: onSubscribeFailure", "nearby SubscribeFailure inside Android ");
    nearby_.tellOfNearbyFailure();
    nearby_.disableOrEnableSearchNearbyBtn(true);
}

}  // namespace roles
