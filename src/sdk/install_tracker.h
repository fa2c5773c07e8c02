#pragma once

#include <string>
#include <string_view>

#include "sdk/bridge.h"

namespace quobi {

// Reports the installation and the logins to the game's install service. The report of a login can also tell where the
// installation came from, such as an advertisement.
class InstallTracker final : public SdkSingleton<InstallTracker> {
public:
    enum class RequestType { Install, Login };

    void notify_server(RequestType type, const std::string& referral);
    void notify_install() const;
    // If there is no network or no login, only stores the referral for the next report.
    void notify_login(const std::string& referral);

    // Reads a setting. If it is true, notify_server() does not report the installation.
    bool is_install_notified() const;
    void resetReferral() { referral_.clear(); }

private:
    static constexpr char kVersion[] = "2.0";  // version of the report format

    std::string referral_;

public:  // The rest of this class is unused so far, but kept for later features.
    // Functions for sending the reports as signed HTTP requests. A report is sent when the location is known.
    void build_http_request();
    void location_callback(const std::string& latitude, const std::string& longitude);
    std::string build_request(RequestType type) const;
    std::string getAllParams(RequestType type, bool withTokens) const;
    static std::string generate_guest_token(std::string_view userId);

    void onInstallNotified();
    void onLoginNotified() { resetReferral(); }
    void onInstallNotifyFailure() { resetReferral(); }
    void onLoginNotifyFailure() { resetReferral(); }
    void saveUserId(const std::string&, const std::string&) const {}
    std::string getUserIds() const;
    void set_install_notified(bool notified) const;

private:
    RequestType requestType_ = RequestType::Install;
    std::string latitude_, longitude_;
    bool isLocationPending_ = false;
};

}  // namespace quobi
