#pragma once

#include <string>
#include <string_view>

#include "sdk/bridge.h"

namespace quobi {

// Reports the installation and each login to the game's install service, whose Java class takes the reports over.
// A login also carries the referral that brought the player here, when the device has told one.
class InstallTracker final : public SingleBridge<InstallTracker> {
public:
    enum class RequestType { Install, Login };

    void notify_server(RequestType type, const std::string& referral);
    void notify_install() const;
    // Without network or login the referral waits for a later one.
    void notify_login(const std::string& referral);

    // Keeps installations from being reported again.
    bool is_install_notified() const;
    void resetReferral() { referral_.clear(); }

private:
    static constexpr char kVersion[] = "2.0";  // of the reports

    std::string referral_;

public:  // Spare: nothing calls these.
    // The signed HTTP form of the reports, which waits for the device's place.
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
    bool locationPending_ = false;
};

}  // namespace quobi
