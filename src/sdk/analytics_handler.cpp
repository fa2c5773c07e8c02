/*
 * Sends events to the trackers that the events file lists for them, together with common
 * parameters under the names each tracker expects. readIni must run before initialize, which takes
 * the tracker keys and the name tables from the two files. Events, errors and page views then
 * share one path through sendEventToTrackers, which refreshes the common parameters first.
 * setParamsFromServer may download newer files, but the values already read stay in use until
 * readIni and initialize run again.
 */
#include "sdk/analytics_handler.h"

#include <algorithm>

#include "engine/device/device_clock.h"
#include "engine/device/settings.h"
#include "platform/deployment_config.h"
#include "platform/device/device_helper.h"
#include "platform/device/location_manager.h"
#include "platform/settings_keys.h"
#include "platform/text/lower_case.h"
#include "platform/text/md5.h"
#include "platform/text/read_number.h"
#include "platform/web/web_manager.h"
#include "sdk/external_trackers.h"
#include "sdk/session_info.h"
#include "sdk/singular_handler.h"

namespace quobi {
namespace {

constexpr char kTag[] = "ANALYTICS";
constexpr char kKeysFile[] = "keys.ini";
constexpr char kEventsFile[] = "events.ini";
constexpr std::uint64_t kSecondsToKeepFiles = 365 * 24 * 60 * 60;

// Returns the path of the latest downloaded version, or the name of the file that is shipped with the game.
std::string findNewestFile(const char* name) {
    const std::string downloaded = WebManager::getInstance()->getCompleteFileName(name);
    return downloaded.empty() ? name : downloaded;
}

// Downloads a new version of the file. The URL is saved only after the download has succeeded. So a failed download is
// repeated when the server sends the URL again.
void downloadFile(const char* name, const char* urlSetting, const std::string& url) {
    WebManager& web = *WebManager::getInstance();
    // The download cache may have removed the file.
    const bool isDownloaded = engine::settings().getText(urlSetting) == url && web.isFileExist(name);
    // An empty URL means that there is nothing to fetch, so the current file stays in use.
    if (url.empty() || isDownloaded) return;
    // Cancels a running download. It may come from an older URL and overwrite the new version.
    web.cancelRequest(name);
    // The file name is the cache key, not the URL. So findNewestFile finds the download by its
    // name, whichever URL it came from.
    web.getWebPage({.url = url,
                    .customCacheKey = name,
                    .tag = name,
                    .ttl = kSecondsToKeepFiles,
                    .callback = [=](const QbResponse& response) {
                        // The lambda copies only the pointers `name` and `urlSetting`, so both
                        // must point to constants that outlive the download. A response counts as
                        // success only if its file is also the one that findNewestFile would
                        // return.
                        const bool isThere = !response.error &&
                                             response.filePath == WebManager::getInstance()->getCompleteFileName(name);
                        if (isThere) engine::settings().setText(urlSetting, url);
                    }});
}

}  // namespace

const engine::TextMap AnalyticsHandler::defaultMap;

AnalyticsHandler::AnalyticsHandler() {
    // The listener captures nothing, so it does not depend on the lifetime of this handler.
    DeviceHelper::getInstance()->SetAttributionListener([](const std::string& referral) {
        InstallTracker::getInstance()->notify_server(InstallTracker::RequestType::Login, referral);
    });
    readIni();
}

void AnalyticsHandler::readIni() {
    const std::string keysFile = findNewestFile(kKeysFile), eventsFile = findNewestFile(kEventsFile);
    Log::getInstance()->writeLog(Log::Debug, kTag, "keysFileName is %s and eventsFileName is %s", keysFile.c_str(),
                                 eventsFile.c_str());
    // New readers replace the old ones, so no entry of an earlier file remains after a second
    // call.
    keysFile_ = IniReader(keysFile);
    eventsFile_ = IniReader(eventsFile);
    const std::string cipherKey = deploymentConfig().text("keys", "ini_cipher");
    // Without a cipher key the keys file is not read. The lookups of tracker keys then return
    // their empty default, and neither Flurry nor AppsFlyer is started. The events file is not
    // encrypted and is read in either case.
    if (!cipherKey.empty()) keysFile_.read_encrypted_file(cipherKey, "=");
    eventsFile_.read_ini_file("=");
}

void AnalyticsHandler::initialize() {
    initializeFlurry();
    initializeAppsflyer();
    initializeQuobiAnalytics();
}

void AnalyticsHandler::initializeFlurry() {
    const std::string key = keysFile_.get_value(PLATFORM, "flurry_key", "");
    // Without a key the session is not started and the name table stays as it is.
    if (key.empty()) return;
    FlurryHandler::getInstance()->startSession(key);
    flurryParameterNumbers_ = getKeyValMapForTracker("Tracker", "flurryparamsnum", "flurrykey", "flurryvalue");
}

void AnalyticsHandler::initializeAppsflyer() {
    const std::string key = keysFile_.get_value(PLATFORM, "appsflyer_key", "");
    if (key.empty()) return;
    AppsFlyerHandler& tracker = *AppsFlyerHandler::getInstance();
    // The key, the user ID and the currency must be set before sendTracking, so that tracking
    // starts with all three.
    tracker.setAppsFlyerKey(key);
    // Sends a hash instead of the Android ID, because the ID is also the guest's password.
    tracker.setUserId(md5("tracker " + DeviceHelper::getInstance()->getAndroidId()));
    tracker.setCurrencyCode(DeviceHelper::getInstance()->getCurrencyCode());
    tracker.sendTracking();
    appsflyerParameterNumbers_ =
        getKeyValMapForTracker("Tracker", "appsflyerparamsnum", "appsflyerkey", "appsflyervalue");
}

// Needs no key, because these events go out through sendEvent of this class.
void AnalyticsHandler::initializeQuobiAnalytics() {
    quobiParameterNumbers_ =
        getKeyValMapForTracker("Tracker", "quobianalyticsparamsnum", "quobianalyticskey", "quobianalyticsvalue");
}

// Reads a table whose entries are numbered from 1. If `flurryparamsnum` is 2, the entries are
// `flurrykey1` with `flurryvalue1` and `flurrykey2` with `flurryvalue2`. A count of zero or less
// gives an empty table.
engine::TextMap AnalyticsHandler::getKeyValMapForTracker(const std::string& section, const std::string& countKey,
                                                         const std::string& keyPrefix,
                                                         const std::string& valuePrefix) const {
    constexpr int kMaxCount = 1000;  // limits the loop, because the server may send a wrong number
    const int count = std::min(readNumber(eventsFile_.get_value(section, countKey, "")), kMaxCount);
    engine::TextMap names;
    for (int i = 1; i <= count; ++i) {
        const std::string number = std::to_string(i);
        // emplace keeps the first entry of a key, so a later duplicate is ignored.
        names.emplace(eventsFile_.get_value(section, keyPrefix + number, ""),
                      eventsFile_.get_value(section, valuePrefix + number, ""));
    }
    return names;
}

void AnalyticsHandler::stop() {
    stopFlurry();
    stopAppsflyer();
}

void AnalyticsHandler::stopFlurry() { FlurryHandler::getInstance()->stopSession(); }
// Ends AppsFlyer by destroying its singleton, while Flurry only ends its session.
void AnalyticsHandler::stopAppsflyer() { AppsFlyerHandler::destruct(); }

void AnalyticsHandler::setSessionStartTime() {
    commonParameters_.sessionStartTime = static_cast<std::int64_t>(engine::unixTime());
}

void AnalyticsHandler::setUserLevel(const std::string& level) { commonParameters_[GeneralParams::Level] = level; }

void AnalyticsHandler::onPushTokenReceived(const std::string& token) const {
    SingularHandler::getInstance()->registerForUninstallTracking(token);
}

void AnalyticsHandler::notifyServer(InstallTracker::RequestType type, const std::string& token) const {
    InstallTracker::getInstance()->notify_server(type, token);
}

// The four values are set at once and go out with the next event, while the files arrive later.
// The level is shared with setUserLevel, so the later call wins.
void AnalyticsHandler::setParamsFromServer(std::unique_ptr<AnalyticsParameter> parameters) {
    commonParameters_[GeneralParams::Level] = parameters->level;
    commonParameters_[GeneralParams::InitialChips] = parameters->chips;
    commonParameters_[GeneralParams::IsPaidUser] = parameters->is_paid_user;
    commonParameters_[GeneralParams::FirstTimeLogin] = parameters->is_first_time_login;
    downloadFile(kKeysFile, keys::kKeysUrl, parameters->keys_ini_url);
    downloadFile(kEventsFile, keys::kEventsUrl, parameters->events_ini_url);
}

// Only the call to Flurry differs between events, errors and page views, so each function passes
// its own. The lambda may capture by reference, because it is used only before sendEventToTrackers
// returns.
void AnalyticsHandler::logEvent(const char* event, const engine::TextMap& parameters) {
    sendEventToTrackers(event, parameters, isCustomEvent(event),
                        [&](const engine::TextMap& all) { FlurryHandler::getInstance()->logEvent(event, &all); });
}

engine::TextList AnalyticsHandler::findTrackers(std::string_view event) const {
    // The value is a list such as `flurry,appsflyer,NotCustomEvent`. An event that is not in the
    // file gets an empty value and goes to no tracker.
    return getVectorFromTokenSeperatedString(eventsFile_.get_value("Event", event, ""), ',');
}

// An event is custom unless its list contains the marker. The case of the marker matters, unlike
// that of the tracker names.
bool AnalyticsHandler::isCustomEvent(std::string_view event) const {
    return std::ranges::count(findTrackers(event), "NotCustomEvent") == 0;
}

// Sends the event to its trackers. A custom event also contains the parameters of the caller, except those with a name
// under which the tracker receives common parameters.
void AnalyticsHandler::sendEventToTrackers(const char* event, const engine::TextMap& parameters, bool isCustom,
                                           const SendFunction& sendToFlurry) {
    // Must come first, because the maps below are filled from the current values.
    fillGeneralParams();
    const auto sendEventTo = [&](const engine::TextMap& names, const SendFunction& send) {
        // Each tracker gets its own map, because the same common parameter can have a different
        // name in each table.
        engine::TextMap all = commonParameters_.fillMap(names);
        if (isCustom) all.insert(parameters.begin(), parameters.end());
        send(all);
    };
    for (const std::string& item : findTrackers(event)) {
        // The list may contain spaces and capitals, as in `Flurry, AppsFlyer`. Unknown names match
        // no branch, and this is also how the marker for events that are not custom is skipped. A
        // tracker that is listed twice gets the event twice.
        const std::string tracker = toLowerCase(IniReader::trim(item));
        if (tracker == "flurry") {
            sendEventTo(flurryParameterNumbers_, sendToFlurry);
        } else if (tracker == "appsflyer") {
            sendEventTo(appsflyerParameterNumbers_,
                        [&](const engine::TextMap& all) { AppsFlyerHandler::getInstance()->trackEvent(event, all); });
        } else if (tracker == "quobianalytics") {
            sendEventTo(quobiParameterNumbers_, [&](const engine::TextMap& all) { sendEvent(event, all); });
        }
    }
}

void AnalyticsHandler::fillGeneralParams() {
    using Params = GeneralParams;
    DeviceHelper& device = *DeviceHelper::getInstance();
    const SessionInfo& session = sessionInfo();
    // Asks for a value only while it is empty. So a value that does not change is fetched once,
    // and one that was not available is asked for again at the next event.
    const auto fillOnce = [&](Params::Number number, auto ask) {
        if (commonParameters_[number].empty()) commonParameters_[number] = ask();
    };

    fillOnce(Params::Platform, [] { return PLATFORM; });
    fillOnce(Params::DeviceId, [&] { return device.getNormalizedDeviceId(); });
    fillOnce(Params::DeviceName, [&] { return device.getDeviceModel(); });
    fillOnce(Params::OsVersion, [&] { return device.getDeviceOsVer(); });
    updateLocationParameters();
    // The user, the permissions and the language can change while the game runs, so they are read
    // again for each event.
    commonParameters_[Params::UserId] = session.getUserID();
    commonParameters_[Params::AllowedPermissions] = device.getAllowedPermissions();
    commonParameters_[Params::LocaleLanguage] = device.getLocaleLanguage();
    const LoginType login = session.getLoginType();
    // The user ID decides first and must already be set above. Without one the login type is not
    // considered.
    if (commonParameters_[Params::UserId].empty()) {
        commonParameters_[Params::LoginKind] = "NA";
    } else if (login == LoginType::Guest) {
        commonParameters_[Params::LoginKind] = "Guest";
    } else if (login == LoginType::Facebook) {
        commonParameters_[Params::LoginKind] = "Facebook";
    }
    fillOnce(Params::InstallerStoreName, [&] { return device.getInstallerStoreName(); });
    fillOnce(Params::AppVersion, [&] { return device.getAppVersion(); });
}

// Sets the location parameters at the first event. If the location is not known yet, they are replaced when the device
// reports it.
void AnalyticsHandler::updateLocationParameters() {
    // Both coordinates must be known. If one is missing, the location is requested again.
    if (!commonParameters_[GeneralParams::Latitude].empty() && !commonParameters_[GeneralParams::Longitude].empty())
        return;
    const auto setLocation = [this](bool, const std::string& latitude, const std::string& longitude) {
        commonParameters_[GeneralParams::Latitude] = latitude;
        commonParameters_[GeneralParams::Longitude] = longitude;
    };
    // The callback is bound through `mainThread_`, because the device may report the location
    // after this function has returned.
    const LocationStruct known =
        LocationManager::getInstance()->getLocationSync(mainThread_.bindToOwner(setLocation), false);
    // Uses what is known now, so that this event can already contain it. If it is empty, the check
    // at the top lets the next event ask again.
    setLocation(true, known.latitude, known.longitude);
}

// Flurry gets the ID and the message but no parameters. The other trackers get the ID as a normal
// event with its parameters, and never see the message.
void AnalyticsHandler::logError(const char* errorId, const char* message, const engine::TextMap& parameters) {
    sendEventToTrackers(errorId, parameters, isCustomEvent(errorId),
                        [&](const engine::TextMap&) { FlurryHandler::getInstance()->logError(errorId, message); });
}

void AnalyticsHandler::logPageView(const char* page, const engine::TextMap& parameters) {
    // Page views always count as custom, so the caller's parameters are sent even if the list
    // contains the marker. Flurry gets only the name of the page.
    sendEventToTrackers(page, parameters, true,
                        [&](const engine::TextMap&) { FlurryHandler::getInstance()->logPageView(page); });
}

void AnalyticsHandler::setCaptureUncaughtException(bool on) {
    FlurryHandler::getInstance()->setCaptureUncaughtException(on);
}

}  // namespace quobi
