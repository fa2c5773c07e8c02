#pragma once

#include <string>

#include "java/analytics_plugin.h"
#include "sdk/bridge.h"

namespace quobi {

// Tells the attribution service where players come from and what they do. Key and secret are those of
// deployment.ini; without them the service stays off.
class SingularHandler final : public SingleBridge<SingularHandler> {
public:
    SingularHandler();
    using SingleBridge::destruct;

    void startSession(const std::string& key, const std::string& secret, const std::string& deviceId);
    void registerForUninstallTracking(const std::string& pushToken) const;

private:
    BridgePlugin<engine::AnalyticsPlugin> plugin_;
    bool started_ = false;

public:  // Spare: nothing calls these.
    void logEvent(const std::string& event, const engine::TextMap& parameters) const;
};

}  // namespace quobi
