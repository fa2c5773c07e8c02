#pragma once

#include "controller/role.h"
#include "sdk/nearby_handler.h"

namespace roles {

class Nearby;

// Updates the list of parties and the check boxes, and shows messages, when the nearby service reports an event.
// Listens from its construction to its destruction.
class NearbyListener final : public NearbyCBListener, private Role {
public:
    NearbyListener(const Basics& basics, Nearby& nearby);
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
    void tickCheckBox(bool ticked, const char* logTag);

    Nearby& nearby_;

public:  // The rest of this class is unused so far, but kept for later features.
    void onPublishFailure();
    void onSubscribeFailure();
};

}  // namespace roles
