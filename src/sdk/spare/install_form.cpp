#include "engine/device/http.h"
#include "platform/deployment_config.h"
#include "platform/device/device_helper.h"
#include "platform/device/location_manager.h"
#include "platform/spare/device_extras.h"
#include "platform/spare/shared_preference.h"
#include "platform/text/md5.h"
#include "sdk/general_params.h"
#include "sdk/install_tracker.h"
#include "sdk/session_info.h"
#include "talk/url_encode.h"

namespace quobi {
namespace {

constexpr char kTag[] = "InstallTracking";

}  // namespace

void InstallTracker::build_http_request() {
    if (latitude_.empty() || longitude_.empty()) {
        if (std::exchange(isLocationPending_, true)) return;
        LocationManager::getInstance()->getLocation(
            [](bool, const std::string& latitude, const std::string& longitude) {
                getInstance()->location_callback(latitude, longitude);
            },
            false);
        return;
    }
    const std::string address = build_request(requestType_);
    if (address.empty()) return;
    engine::httpGet(address, [type = requestType_](const engine::HttpResponse& response) {
        InstallTracker& tracker = *getInstance();
        if (type == RequestType::Login) {
            tracker.onLoginNotified();
            Log::getInstance()->writeLog(Log::Debug, kTag, "Login notified with status : %d", response.status);
        } else if (response.status == 0) {
            tracker.onInstallNotifyFailure();
            Log::getInstance()->writeLog(Log::Error, kTag, "Server install notification: Response NULL");
        } else {
            if (response.success) {
                tracker.onInstallNotified();
            } else {
                tracker.onInstallNotifyFailure();
            }
            Log::getInstance()->writeLog(Log::Debug, kTag, "Server install notified : %d", response.status);
        }
    });
}

void InstallTracker::location_callback(const std::string& latitude, const std::string& longitude) {
    latitude_ = latitude;
    longitude_ = longitude;
    build_http_request();
    isLocationPending_ = false;
}

// Returns "" if no host is configured for the install service.
std::string InstallTracker::build_request(RequestType type) const {
    const std::string host = deploymentConfig().text("hosts", "install");
    return host.empty() ? "" : "https://" + host + "/it.php?" + getAllParams(type, true);
}

std::string InstallTracker::getAllParams(RequestType type, bool withTokens) const {
    DeviceHelper& device = *DeviceHelper::getInstance();
    const SessionInfo& session = sessionInfo();
    const LoginType login = session.getLoginType();
    const bool isLogin = type == RequestType::Login;
    const bool isGuest = login == LoginType::None || login == LoginType::Guest;
    std::string token;
    if (isLogin && withTokens) token = isGuest ? generate_guest_token(session.getUserID()) : session.getToken();

    std::string query;
    const auto add = [&query](const char* name, const std::string& value) {
        if (!query.empty()) query += '&';
        query.append(name).append("=").append(talk_base::UrlEncodeString(value));
    };
    add("deviceId", device.getNormalizedDeviceId());
    add("dev_id_2", device.getAndroidId());
    add("dev_id_type", getDeviceIdType());
    add("allPermissions", "");
    add("referral", referral_);
    add("app", device.getAppName());
    add("user", isLogin ? session.getUserID() : "");
    add("fbToken", login == LoginType::Facebook ? token : "");
    add("guestToken", isGuest ? token : "");
    add("operator", device.getOperator());
    add("token", token);
    add("token_type", getLoginTypeValue(login));
    add("platform", PLATFORM);
    add("source", getAppSource());
    add("version", device.getAppVersion());
    add("device_model", device.getDeviceModel());
    add("device_oem", device.getDeviceOEM());
    add("device_osver", device.getDeviceOsVer());
    add("ntype", device.getNetworkType());
    add("advid", device.getAdvertisingId());
    if (!latitude_.empty() && !longitude_.empty()) {
        add("lat", latitude_);
        add("long", longitude_);
    }
    add("user_ids", "");
    add("installed_apps", "");
    add("it_version", kVersion);
    add("sig", md5(query + device.getAndroidId()));
    return query;
}

// Returns "" if `userId` is empty, or if the prefix or the suffix for the token is missing in deployment.ini.
std::string InstallTracker::generate_guest_token(std::string_view userId) {
    const std::string prefix = deploymentConfig().text("keys", "guest_token_prefix");
    const std::string suffix = deploymentConfig().text("keys", "guest_token_suffix");
    if (userId.empty() || prefix.empty() || suffix.empty()) return "";
    return md5(prefix + std::string(userId) + suffix);
}

void InstallTracker::onInstallNotified() {
    set_install_notified(true);
    resetReferral();
}

std::string InstallTracker::getUserIds() const {
    return SharedPreference::getInstance()->getStringForKey("userIds", "globalPref");
}

}  // namespace quobi
