#include "sdk/install_tracker.h"

#include "engine/device/settings.h"
#include "java/java_call.h"
#include "platform/device/device_helper.h"
#include "platform/settings_keys.h"
#include "sdk/session_info.h"

namespace quobi {
namespace {

constexpr char kStore[] = "PlayStore";

const engine::JavaClass& notifier() {
    static const engine::JavaClass notifier("com/quobi/installreferernotifier/InstallReferrerNotifier");
    return notifier;
}

}  // namespace

void InstallTracker::notify_server(RequestType type, const std::string& referral) {
    if (type == RequestType::Login) {
        notify_login(referral);
    } else if (!is_install_notified()) {
        notify_install();
    }
}

void InstallTracker::notify_install() const { notifier().call("notifyInstall", kStore, "", kVersion); }

void InstallTracker::notify_login(const std::string& referral) {
    if (!referral.empty()) referral_ = referral;
    const SessionInfo& session = sessionInfo();
    if (!DeviceHelper::getInstance()->IsNetworkAvailable() || !session.IsLoggedIn()) return;
    const LoginType type = session.getLoginType();
    const bool hasToken = type == LoginType::Facebook || type == LoginType::Google;
    notifier().call("notifyLogin", kStore, session.getUserID(), hasToken ? session.getToken() : "",
                    getLoginTypeValue(type), "", kVersion, referral_);
    resetReferral();
}

bool InstallTracker::is_install_notified() const { return engine::settings().getBool(keys::kInstallNotified); }

void InstallTracker::set_install_notified(bool notified) const {
    engine::settings().setBool(keys::kInstallNotified, notified);
}

}  // namespace quobi
