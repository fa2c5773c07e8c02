#pragma once

#include <string>

#include "java/protocol_nearby.h"
#include "sdk/bridge.h"

// Called on the main thread with what the nearby-messaging service reports; texts are valid during the call.
class NearbyCBListener : public ProtocolNearbyListener {
public:
    void onPermissionChange(bool) override {}

protected:
    ~NearbyCBListener() = default;
};

// Says a short text to the devices close by, and hears theirs.
class NearbyHandler final : public quobi::SingleBridge<NearbyHandler>,
                            public quobi::ListenerList<ProtocolNearbyListener>,
                            private ProtocolNearbyListener {
public:
    inline static bool isNearbyConnected = false;

    void publish(const std::string& message);
    void subscribe();
    void stopPublish() const;
    void stopSubscribe() const;
    void stopConnection() const;

private:
    void onSubscribeResult(const char* first, const char* second, const char* text) override;
    void onNearbyConnectSuccess() override;
    void onNearbyConnectionDenied() override;
    void onPublishSuccess() override;
    void onSubcribeSuccess() override;
    void onStopPublishSuccess() override;
    void onStopSubscribeSuccess() override;
    void onStopConnectionSuccess() override;
    void onPublisherLost(const char* first, const char* second, const char* text) override;
    void onPermissionChange(bool granted) override;

    bool load();

    quobi::BridgePlugin<ProtocolNearby> plugin_{"NearbyManager"};

public:  // Spare: nothing calls these.
    void setupNearby();
};
