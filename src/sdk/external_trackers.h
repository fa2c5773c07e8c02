#pragma once

#include <string>

#include "sdk/bridge.h"

// Placeholders for analytics services of other companies. This build does not contain their SDKs. The events are only
// written to the log, at the level Debug.
class FlurryHandler final : public quobi::SdkSingleton<FlurryHandler> {
public:
    using SdkSingleton::destruct;

    void startSession(const std::string& /*key*/) {}
    void stopSession() {}

    void logEvent(const char* event, const engine::TextMap* parameters) const;

public:  // The rest of this class is unused so far, but kept for later features.
    void setCaptureUncaughtException(bool /*on*/) {}
    void logError(const char* /*errorId*/, const char* /*message*/) const {}
    void logPageView(const char* /*page*/) const {}
};

class AppsFlyerHandler final : public quobi::SdkSingleton<AppsFlyerHandler> {
public:
    using SdkSingleton::destruct;

    void setAppsFlyerKey(const std::string& /*key*/) {}
    void setUserId(const std::string& id) const;
    void setCurrencyCode(const std::string& /*code*/) {}
    void sendTracking() {}

    void trackEvent(const std::string& event, const engine::TextMap& parameters) const;

public:  // The rest of this class is unused so far, but kept for later features.
    void registerUninstall(const std::string& /*pushToken*/) {}
};
