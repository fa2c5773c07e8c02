#pragma once

#include <string>

#include "sdk/bridge.h"

// The trackers of other makers. This build holds no SDK of theirs: the calls end here, and the debug log shows
// which events would have gone out.
class FlurryHandler final : public quobi::SingleBridge<FlurryHandler> {
public:
    using SingleBridge::destruct;

    void startSession(const std::string& /*key*/) {}
    void stopSession() {}

    void logEvent(const char* event, const engine::TextMap* parameters) const;

public:  // Spare: nothing calls these.
    void setCaptureUncaughtException(bool /*on*/) {}
    void logError(const char* /*errorId*/, const char* /*message*/) const {}
    void logPageView(const char* /*page*/) const {}
};

class AppsFlyerHandler final : public quobi::SingleBridge<AppsFlyerHandler> {
public:
    using SingleBridge::destruct;

    void setAppsFlyerKey(const std::string& /*key*/) {}
    void setUserId(const std::string& id) const;
    void setCurrencyCode(const std::string& /*code*/) {}
    void sendTracking() {}

    void trackEvent(const std::string& event, const engine::TextMap& parameters) const;

public:  // Spare: nothing calls these.
    void registerUninstall(const std::string& /*pushToken*/) {}
};
