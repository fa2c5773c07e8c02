#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/files/ini_reader.h"
#include "platform/threads/main_thread_link.h"
#include "protocol/account/analytics.h"
#include "sdk/bridge.h"
#include "sdk/general_params.h"
#include "sdk/install_tracker.h"

namespace quobi {

// Where the game reports what happens. For each event, events.ini names the trackers that hear of it and the
// names under which they want the common parameters; keys.ini holds the keys of outside trackers. Both are read
// once; newer ones that the server names are fetched for the next start.
//
//     quobi::AnalyticsHandler::getInstance()->logEvent("Buy Chips Dialog : Other-Offers Button Tapped");
//
// Main thread only.
class AnalyticsHandler final : public SingleBridge<AnalyticsHandler> {
public:
    static const engine::TextMap defaultMap;  // no parameters

    AnalyticsHandler();

    // Starts the trackers that have a key.
    void initialize();
    void stop();

    void logEvent(const char* event, const engine::TextMap& parameters = defaultMap);

    void setSessionStartTime();  // at each login
    void setUserLevel(const std::string& level);
    void onPushTokenReceived(const std::string& token) const;
    void notifyServer(InstallTracker::RequestType type, const std::string& token) const;

    void setParamsFromServer(std::unique_ptr<AnalyticsParameter> parameters);

private:
    using Track = std::function<void(const engine::TextMap& parameters)>;

    void readIni();
    void initializeFlurry();
    void initializeAppsflyer();
    void initializeQuobiAnalytics();
    void stopFlurry();
    void stopAppsflyer();
    engine::TextMap getKeyValMapForTracker(const std::string& section, const std::string& countKey,
                                           const std::string& keyPrefix, const std::string& valuePrefix) const;

    void fillGeneralParams();
    void fillPlace();
    engine::TextList trackersOf(std::string_view event) const;
    bool isCustom(std::string_view event) const;
    void route(const char* event, const engine::TextMap& parameters, bool isCustom, const Track& toFlurry);

    // In analytics_payload.cpp: what one event looks like to the game's own analytics service.
    void sendEvent(const char* event, const engine::TextMap& parameters) const;
    static std::string buildRequest(const char* event, const engine::TextMap& parameters);  // "" without a host
    static std::string addParam(const std::string& key, const std::string& value, bool isFirst);

    GeneralParams params_;
    IniReader keys_, events_;
    engine::TextMap flurryNames_, appsflyerNames_, ownNames_;  // output name to common parameters
    const MainThreadLink main_thread_;

public:  // Spare: nothing calls these.
    void logError(const char* errorId, const char* message, const engine::TextMap& parameters);
    void logPageView(const char* page, const engine::TextMap& parameters);
    void setCaptureUncaughtException(bool on);
};

}  // namespace quobi
