#pragma once

#include <string>

#include "java/protocol_nearby.h"
#include "sdk/bridge.h"

// Receives the events of the nearby messaging service on the main thread. Texts are valid only during the call.
class NearbyCBListener : public ProtocolNearbyListener {
public:
    void onPermissionChange(bool) override {}

protected:
    ~NearbyCBListener() = default;
};

// Sends a short text to devices nearby, and receives the texts of other devices.
class NearbyHandler final : public quobi::SdkSingleton<NearbyHandler>,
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

    bool loadPlugin();

    quobi::PluginHandle<ProtocolNearby> plugin_{"NearbyManager"};

public:  // The rest of this class is unused so far, but kept for later features.
    void setupNearby();
};
