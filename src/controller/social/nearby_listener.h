#pragma once

#include "controller/role.h"
#include "sdk/nearby_handler.h"

namespace roles {

class NearbyPartyDiscovery;

// Updates the list of parties and the check boxes, and shows messages, when the nearby service reports an event.
// Listens from its construction to its destruction.
class NearbyListener final : public NearbyCBListener, private Role {
public:
    NearbyListener(const CommonRoles& commonRoles, NearbyPartyDiscovery& nearby);
    ~NearbyListener();

    void onSubscribeResult(const char*, const char*, const char* text) override;
    void onPublisherLost(const char*, const char*, const char* text) override;
    void onNearbyConnectSuccess() override;
    void onNearbyConnectionDenied() override;
    void onPublishSuccess() override;
    void onStopPublishSuccess() override;
    void onSubcribeSuccess() override;
    void onStopSubscribeSuccess() override {}
    void onStopConnectionSuccess() override {}

private:
    void setNearbyCheckBox(bool selected, const char* logTag);

    NearbyPartyDiscovery& nearbyPartyDiscovery_;

public:  // The rest of this class is unused so far, but kept for later features.
    void onPublishFailure();
    void onSubscribeFailure();
};

}  // namespace roles
