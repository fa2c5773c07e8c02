#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/files/ini_reader.h"
#include "platform/threads/main_thread_dispatcher.h"
#include "protocol/account/analytics.h"
#include "sdk/bridge.h"
#include "sdk/general_params.h"
#include "sdk/install_tracker.h"

namespace quobi {

// Reports events to analytics services, which are called trackers. events.ini lists the trackers for each event, and
// the names under which each tracker receives the common parameters. keys.ini contains the keys of external trackers.
// Both files are read once. If the server announces new versions, they are downloaded and used after the next start.
//
//     quobi::AnalyticsHandler::getInstance()->logEvent("Buy Chips Dialog : Other-Offers Button Tapped");
//
// Main thread only.
class AnalyticsHandler final : public SdkSingleton<AnalyticsHandler> {
public:
    static const engine::TextMap defaultMap;  // empty map for events without parameters

    AnalyticsHandler();

    // Starts the external trackers for which keys.ini contains a key. Also reads the parameter names of the game's own
    // analytics service, which needs no key.
    void initialize();
    void stop();

    void logEvent(const char* event, const engine::TextMap& parameters = defaultMap);

    void setSessionStartTime();  // called at each login
    void setUserLevel(const std::string& level);
    void onPushTokenReceived(const std::string& token) const;
    void notifyServer(InstallTracker::RequestType type, const std::string& token) const;

    void setParamsFromServer(std::unique_ptr<AnalyticsParameter> parameters);

private:
    using SendFunction = std::function<void(const engine::TextMap& parameters)>;

    void readIni();
    void initializeFlurry();
    void initializeAppsflyer();
    void initializeQuobiAnalytics();
    void stopFlurry();
    void stopAppsflyer();
    engine::TextMap getKeyValMapForTracker(const std::string& section, const std::string& countKey,
                                           const std::string& keyPrefix, const std::string& valuePrefix) const;

    void fillGeneralParams();
    void updateLocationParameters();
    engine::TextList findTrackers(std::string_view event) const;
    bool isCustomEvent(std::string_view event) const;
    void sendEventToTrackers(const char* event, const engine::TextMap& parameters, bool isCustom,
                             const SendFunction& sendToFlurry);

    // Functions for the game's own analytics service. They are defined in analytics_payload.cpp.
    void sendEvent(const char* event, const engine::TextMap& parameters) const;
    // returns "" if no host is configured
    static std::string buildRequest(const char* event, const engine::TextMap& parameters);
    static std::string addParam(const std::string& key, const std::string& value, bool isFirst);

    GeneralParams commonParameters_;
    IniReader keysFile_, eventsFile_;
    // One map for each tracker. The keys are the names of the tracker's parameters. Each value lists the numbers of the
    // common parameters that are sent under this name: "1:8" means the parameters 1 and 8.
    engine::TextMap flurryParameterNumbers_, appsflyerParameterNumbers_, quobiParameterNumbers_;
    const MainThreadDispatcher mainThread_;

public:  // The rest of this class is unused so far, but kept for later features.
    void logError(const char* errorId, const char* message, const engine::TextMap& parameters);
    void logPageView(const char* page, const engine::TextMap& parameters);
    void setCaptureUncaughtException(bool on);
};

}  // namespace quobi
