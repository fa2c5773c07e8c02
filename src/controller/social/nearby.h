#pragma once

#include <functional>
#include <memory>
#include <string>

#include "controller/role.h"
#include "controller/social/nearby_parties.h"

enum class NEARBY_ACTIONS { Publish, StopPublish, Subscribe, StopSubscribe, StopConnection };

namespace roles {

class NearbyListener;

// Parties close by: tells the devices around of the own one, and lists those that it hears of.
class Nearby : private Role {
public:
    explicit Nearby(const Basics& basics);
    ~Nearby();

    void nearbyActions(NEARBY_ACTIONS action);

    void nearbyMessageRecvd(const std::string& text);
    void nearbyMessageLost(const std::string& text);
    // With an empty list, over the game selection only.
    void showNearbyLayer();

    // The party's check box, in the lobby and in the play scene, and the search button of the party dialog.
    void deselectParallaxCheckBox(bool selected);
    void deselctGameplayCheckBox(bool selected);
    void disableOrEnableSearchNearbyBtn(bool enabled);
    void tellOfNearbyFailure();

    // For a party that has another name or admin than the devices around have heard. Its box stays ticked.
    void publishAnew();

private:
    friend class NearbyListener;
    bool resumePublishing();  // false when the player wants no more of it
    void onSearchBegun();

    void publishParty();
    void refreshNearbyPanel();

    std::unique_ptr<NearbyListener> nearbyListener_;
    NearbyParties nearbyParties_;
    bool isToBePublished_ = false;  // whether or not the service has done so yet
    std::function<bool()> isSearchAwaited_ = [] { return false; };
};

}  // namespace roles
