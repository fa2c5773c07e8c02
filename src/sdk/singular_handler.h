#pragma once

#include <string>

#include "java/analytics_plugin.h"
#include "sdk/bridge.h"

namespace quobi {

// Connects the game to the attribution service, which measures where new players come from. Its key and secret are set
// in deployment.ini. Without them, the service is disabled.
class SingularHandler final : public SdkSingleton<SingularHandler> {
public:
    SingularHandler();
    using SdkSingleton::destruct;

    void startSession(const std::string& key, const std::string& secret, const std::string& deviceId);
    void registerForUninstallTracking(const std::string& pushToken) const;

private:
    PluginHandle<engine::AnalyticsPlugin> plugin_;
    bool isStarted_ = false;

public:  // The rest of this class is unused so far, but kept for later features.
    void logEvent(const std::string& event, const engine::TextMap& parameters) const;
};

}  // namespace quobi
