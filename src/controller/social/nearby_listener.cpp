/*
 * Receives the events of the nearby service and turns them into changes of the party list, the
 * check box, the search button and messages. The service answers later than it is asked, so its
 * confirmations are compared with shouldPublishParty_, the player's latest wish. A publish that is
 * no longer wanted is stopped, and a stop while the party is still wanted leads to publishing it
 * again.
 */
#include "controller/social/nearby_listener.h"

#include "controller/role_includes.h"
#include "controller/social/nearby_party_discovery.h"

namespace roles {
namespace {

quobi::Log& log() { return *quobi::Log::getInstance(); }

}  // namespace

NearbyListener::NearbyListener(const CommonRoles& commonRoles, NearbyPartyDiscovery& nearby)
    : Role(commonRoles), nearbyPartyDiscovery_(nearby) {
    // The owner creates this listener in its own initializer list, before its later fields are
    // initialized. So this constructor may store the reference to the owner, but must not call it.
    NearbyHandler::getInstance()->addListener(this);
}

// The service was given a plain pointer to this object, so it has to be removed before the object
// is gone.
NearbyListener::~NearbyListener() { NearbyHandler::getInstance()->removeListener(this); }

void NearbyListener::onSubscribeResult(const char*, const char*, const char* text) {
    // Only the third argument carries the party message. It becomes a std::string here and so must
    // not be null.
    nearbyPartyDiscovery_.nearbyMessageRecvd(text);
    log().writeLog(quobi::Log::Error, "NearbyListener::onSubscribeResult", "Message received successfully: %s", text);
}

void NearbyListener::onPublisherLost(const char*, const char*, const char* text) {
    log().writeLog(quobi::Log::Error, "NearbyListener::onPublisherLost",
                   "Publish lost message received successfully: %s", text);
    nearbyPartyDiscovery_.nearbyMessageLost(text);
}

void NearbyListener::onNearbyConnectSuccess() {
    quobi::logLine("NearbyListener::onNearbyConnectSuccess", "Nearby connected successfully!!");
}

void NearbyListener::onNearbyConnectionDenied() {
    // Without permission the party cannot be published. With the flag cleared, a later stop
    // confirmation does not try again.
    nearbyPartyDiscovery_.shouldPublishParty_ = false;
    dialogs_.showMessageDialogWithTimeout(POPUP_TYPE::Message, "NEARBY PERMISSION DENIED", 2);
    // The denial may have answered a search instead of a publish, so the search button is enabled
    // again as well.
    nearbyPartyDiscovery_.disableOrEnableSearchNearbyBtn(true);
    setNearbyCheckBox(false, "NearbyListener::onNearbyConnectionDenied");
}

void NearbyListener::onSubcribeSuccess() { nearbyPartyDiscovery_.onPartySearchStarted(); }

void NearbyListener::onPublishSuccess() {
    constexpr char kTag[] = "NearbyListener:: onPublishSuccess";
    quobi::logLine(kTag, "Nearby publish success");
    // Publishing may have been cancelled while the service was connecting or asking for permission.
    if (!nearbyPartyDiscovery_.shouldPublishParty_)
        return nearbyPartyDiscovery_.nearbyActions(NEARBY_ACTIONS::StopPublish);
    banners_.showNotificationMessage("Party has been broadcasted successfully", 3, false);
    quobi::logLine(kTag, "Nearby android");
    setNearbyCheckBox(true, kTag);
}

void NearbyListener::onStopPublishSuccess() {
    // After republishParty the flag is still true, so the party is published again and the box
    // keeps its tick. Only a final stop, or a party that can no longer be published, clears the
    // box.
    if (!nearbyPartyDiscovery_.publishPartyAgainIfNeeded())
        setNearbyCheckBox(false, "NearbyListener:: onStopPublishSuccess");
}

void NearbyListener::setNearbyCheckBox(bool selected, const char* logTag) {
    // Saved first and in each case, so the setting is right even when no check box is on the
    // screen.
    engine::settings().setBool(keys::kNearbyCheckBox, selected);
    if (screen_.runningLobby()) {
        quobi::logLine(logTag, " Found Parallax OBJ");
        nearbyPartyDiscovery_.deselectParallaxCheckBox(selected);
    } else {
        quobi::logLine(logTag, " Found Gameplay OBJ");
        nearbyPartyDiscovery_.deselctGameplayCheckBox(selected);
    }
}

void NearbyListener::onPublishFailure() {
    log().writeLog(quobi::Log::Info, "NearbyListener:: onPublishFailure", "nearby PublishFailure inside Android ");
    nearbyPartyDiscovery_.showNearbyError();
}

void NearbyListener::onSubscribeFailure() {
    log().writeLog(quobi::Log::Info, "NearbyListener:: onSubscribeFailure", "nearby SubscribeFailure inside Android ");
    nearbyPartyDiscovery_.showNearbyError();
    nearbyPartyDiscovery_.disableOrEnableSearchNearbyBtn(true);
}

}  // namespace roles
