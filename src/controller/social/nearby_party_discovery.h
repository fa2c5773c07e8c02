#pragma once

#include <functional>
#include <memory>
#include <string>

#include "controller/role.h"
#include "controller/social/nearby_parties.h"

enum class NEARBY_ACTIONS { Publish, StopPublish, Subscribe, StopSubscribe, StopConnection };

namespace roles {

class NearbyListener;

// Publishes the player's party to devices nearby, and lists the parties that these devices publish.
class NearbyPartyDiscovery : private Role {
public:
    explicit NearbyPartyDiscovery(const CommonRoles& commonRoles);
    ~NearbyPartyDiscovery();

    void nearbyActions(NEARBY_ACTIONS action);

    void nearbyMessageRecvd(const std::string& text);
    void nearbyMessageLost(const std::string& text);
    // Opens the panel with the parties that the device has already reported. If the game selection is not shown, stops
    // the search instead.
    void showNearbyLayer();

    // These set the "nearby" check box of the party in the lobby and in the play scene, and enable or disable the
    // search button of the party dialog.
    void deselectParallaxCheckBox(bool selected);
    void deselctGameplayCheckBox(bool selected);
    void disableOrEnableSearchNearbyBtn(bool enabled);

    void showNearbyError();

    // If the party is being published, publishes it again with its current name and admin. The check box stays ticked.
    void republishParty();

private:
    friend class NearbyListener;
    bool publishPartyAgainIfNeeded();  // returns false if the party should not be published
    void onPartySearchStarted();

    void publishParty();
    void refreshNearbyPanel();

    std::unique_ptr<NearbyListener> nearbyListener_;
    NearbyParties nearbyParties_;
    bool isSearching_ = false;         // true until the search is stopped, even if the device has not started it
    bool shouldPublishParty_ = false;  // also true while the service is still starting
    std::function<bool()> isScreenUnchanged_ = [] { return false; };
};

}  // namespace roles
