#include "session/main_app.h"

#include "engine/device/protected_store.h"
#include "engine/device/settings.h"
#include "engine/scene/director.h"
#include "platform/deployment.h"
#include "platform/device/device_helper.h"
#include "platform/settings_keys.h"
#include "platform/text/md5.h"
#include "session/guest_id.h"

using engine::protectedStore;
using engine::settings;

CMainApp* g_mainApp = nullptr;

namespace {

struct LoginTimer final : engine::Object {};

std::string Domain(std::string_view of) { return quobi::deployment().text("domains", of); }

talk_base::SocketAddress Server(std::string_view host, std::string_view port, std::uint16_t usual_port) {
    const int number = quobi::deployment().number("server", port, usual_port);
    return {quobi::deployment().text("server", host), static_cast<std::uint16_t>(number)};
}

// Returns a default name for the guest. Other players see the name, so it must not reveal the device id, which is the
// guest's password.
std::string GuestName(const std::string& device_id) {
    return "Yquiz_" + quobi::md5("guest name " + device_id).substr(0, 11);
}

// Returns whether a saved guest name ends with a part of the device id and so reveals it. Short device ids are not
// checked, because they could match by chance.
bool TellsDeviceId(const std::string& name, const std::string& device_id) {
    return device_id.size() > 10 && name.ends_with(std::string_view(device_id).substr(5));
}

}  // namespace

CMainApp::CMainApp() {
    CJabber::init(settings_);
    GetJabber().SignalLoggedIn.connect(this, &CMainApp::LoggedIn);
    GetJabber().SignalLoggedOut.connect(this, &CMainApp::LoggedOut);
    g_mainApp = this;
}

CMainApp::~CMainApp() {
    g_mainApp = nullptr;
    CJabber::destruct();
}

void CMainApp::StartApp() {
    quobi::DeviceHelper& device = *quobi::DeviceHelper::getInstance();
    device_id_ = GuestId(device.getAndroidId());
    settings_.user = protectedStore().get(keys::kUser);
    settings_.password = talk_base::CryptString(protectedStore().get(keys::kPassword));
    settings_.app_version = device.getAppVersion();
    settings_.platform = "android";
    settings_.resource = "Yarvel";
    settings_.host = Domain("default");
    settings_.game_server = Domain("game");
    settings_.allow_plain = true;
    settings_.store_key = quobi::deployment().text("keys", "store");
    ResetServers();
    setUseTls(true);  // After a program start, TLS is tried first, even if the server has rejected it before.
}

void CMainApp::setUseTls(bool use_tls) {
    settings().setBool(keys::kUseTls, use_tls);
    checkAndSetUseTlsAndServer();
}

void CMainApp::checkAndSetUseTlsAndServer() {
    settings_.use_tls = settings().getBool(keys::kUseTls, true);
    settings_.server = settings_.use_tls ? tls_server_ : plain_server_;
}

void CMainApp::setTlsSupportedServer(const std::string&, int) { tls_server_ = Server("host", "port", 5223); }
void CMainApp::SetPlainSupportedServer(const std::string&, int) {
    plain_server_ = Server("plain_host", "plain_port", 5222);
}

void CMainApp::ResetServers() {
    setTlsSupportedServer();
    SetPlainSupportedServer();
}

void CMainApp::DoLoginMainApp() {
    if (!GetJabber().IsLoggedOut()) return;
    account_.PlayChosen();
    if (MustLoginWait()) return;
    if (account_.kind() == ChosenAccount::Kind::Google) {
        LogInWithGoogle();
    } else {
        LogInAsGuest();
    }
}

// Returns true if the login must wait, and starts the timer for it. If the timer is already running, stops it and
// returns false, so that the login begins immediately.
bool CMainApp::MustLoginWait() {
    const std::uint64_t pause = GetJabber().PauseBeforeLogin();
    if (pause == 0 || waiting_login_) {
        waiting_login_ = nullptr;
        return false;
    }
    waiting_login_ = engine::create<LoginTimer>();
    engine::scheduler().scheduleOnce(*waiting_login_, "login", static_cast<float>(pause) / 1000,
                                     [this] { DoLoginMainApp(); });
    return true;
}

void CMainApp::LogInWithGoogle() {
    settings_.host = Domain("google");
    Configured(true);
    GetJabber().LoginGoogle(account_.google_user_id(), account_.google_token());
}

void CMainApp::LogInAsGuest() {
    settings_.host = Domain("guest");
    NameGuest();
    GetJabber().LoginGuest(device_id_);
}

void CMainApp::NameGuest() const {
    const std::string name = settings().getText(keys::kGuestNickName);
    if (device_id_.size() < 5 || !(name.empty() || TellsDeviceId(name, device_id_))) return;
    if (name.empty()) settings().setText(keys::kGuestAvatar, "");
    settings().setText(keys::kGuestNickName, GuestName(device_id_));
}

void CMainApp::Configured(bool configured) {
    settings().setBool(keys::kConfigured, configured);
    if (configured) account_.KeepCredentials(settings_.user, settings_.password.Text());
}

void CMainApp::DoLogoutMainApp(bool relogin) {
    if (GetJabber().IsLoggedOut()) return;
    SignalLoggingOut();
    GetJabber().DoLogout(relogin);
}
