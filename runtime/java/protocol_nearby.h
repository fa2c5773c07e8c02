#pragma once

#include "java/plugin.h"

// Receives the results of the service that exchanges messages with nearby devices. The name onSubcribeSuccess is
// misspelled, because the Java method has the same spelling.
class ProtocolNearbyListener {
public:
    virtual void onSubscribeResult(const char*, const char*, const char* text) = 0;
    virtual void onNearbyConnectSuccess() = 0;
    virtual void onNearbyConnectionDenied() = 0;
    virtual void onPublishSuccess() = 0;
    virtual void onSubcribeSuccess() = 0;
    virtual void onStopPublishSuccess() = 0;
    virtual void onStopSubscribeSuccess() = 0;
    virtual void onStopConnectionSuccess() = 0;
    virtual void onPublisherLost(const char*, const char*, const char* text) = 0;
    virtual void onPermissionChange(bool granted) = 0;

protected:
    ~ProtocolNearbyListener() = default;
};

class ProtocolNearby : public engine::PluginWithListener<ProtocolNearbyListener> {
public:
    static constexpr char kTag[] = "ProtocolNearby";
    using PluginWithListener::PluginWithListener;
};
