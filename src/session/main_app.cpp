#include "session/main_app.h"

#include "engine/device/protected_store.h"
#include "engine/device/settings.h"
#include "engine/scene/director.h"
#include "platform/deployment_config.h"
#include "platform/device/device_helper.h"
#include "platform/settings_keys.h"
#include "platform/text/md5.h"
#include "session/guest_id.h"

using engine::protectedStore;
using engine::settings;

CMainApp* g_mainApp = nullptr;

namespace {

struct LoginTimer final : engine::Object {};

std::string ReadDomain(std::string_view key) { return quobi::deploymentConfig().text("domains", key); }

talk_base::SocketAddress ReadServerAddress(std::string_view host_key, std::string_view port_key,
                                           std::uint16_t default_port) {
    const int number = quobi::deploymentConfig().number("server", port_key, default_port);
    return {quobi::deploymentConfig().text("server", host_key), static_cast<std::uint16_t>(number)};
}

// Returns a default name for the guest. Other players see the name, so it must not reveal the device id, which is the
// guest's password.
std::string MakeGuestName(const std::string& device_id) {
    return "Yquiz_" + quobi::md5("guest name " + device_id).substr(0, 11);
}

// Returns whether a saved guest name ends with a part of the device id and so reveals it. Short device ids are not
// checked, because they could match by chance.
bool RevealsDeviceId(const std::string& name, const std::string& device_id) {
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
    device_id_ = LoadOrCreateGuestId(device.getAndroidId());
    settings_.user = protectedStore().get(keys::kUser);
    settings_.password = talk_base::CryptString(protectedStore().get(keys::kPassword));
    settings_.app_version = device.getAppVersion();
    settings_.platform = "android";
    settings_.resource = "Yarvel";
    settings_.host = ReadDomain("default");
    settings_.game_server = ReadDomain("game");
    settings_.allow_unencrypted_login = true;
    settings_.store_public_key = quobi::deploymentConfig().text("keys", "store");
    ResetServers();
    setUseTls(true);  // After a program start, TLS is tried first, even if the server has rejected it before.
}

void CMainApp::setUseTls(bool use_tls) {
    settings().setBool(keys::kUseTls, use_tls);
    checkAndSetUseTlsAndServer();
}

void CMainApp::checkAndSetUseTlsAndServer() {
    settings_.use_tls = settings().getBool(keys::kUseTls, true);
    settings_.server = settings_.use_tls ? tls_server_ : unencrypted_server_;
}

void CMainApp::setTlsSupportedServer(const std::string&, int) { tls_server_ = ReadServerAddress("host", "port", 5223); }
void CMainApp::SetPlainSupportedServer(const std::string&, int) {
    unencrypted_server_ = ReadServerAddress("plain_host", "plain_port", 5222);
}

void CMainApp::ResetServers() {
    setTlsSupportedServer();
    SetPlainSupportedServer();
}

void CMainApp::DoLoginMainApp() {
    if (!GetJabber().IsLoggedOut() || !login_block_.expired()) return;
    account_.ApplySelection();
    if (DelayLoginIfNeeded()) return;
    if (account_.kind() == AccountSelection::Kind::Google) {
        LogInWithGoogle();
    } else {
        LogInAsGuest();
    }
}

std::shared_ptr<const void> CMainApp::BlockLogins() {
    const auto block = std::make_shared<const bool>(true);
    login_block_ = block;
    return block;
}

// Returns true if the login must wait, and starts the timer for it. If the timer was started before, removes it and
// returns false, so that the login begins immediately.
bool CMainApp::DelayLoginIfNeeded() {
    const std::uint64_t delay = GetJabber().LoginDelayMilliseconds();
    if (delay == 0 || login_timer_) {
        login_timer_ = nullptr;
        return false;
    }
    login_timer_ = engine::create<LoginTimer>();
    engine::scheduler().scheduleOnce(*login_timer_, "login", static_cast<float>(delay) / 1000,
                                     [this] { DoLoginMainApp(); });
    return true;
}

void CMainApp::LogInWithGoogle() {
    settings_.host = ReadDomain("google");
    Configured(true);
    GetJabber().LoginGoogle(account_.google_user_id(), account_.google_token());
}

void CMainApp::LogInAsGuest() {
    settings_.host = ReadDomain("guest");
    EnsureGuestName();
    GetJabber().LoginGuest(device_id_);
}

void CMainApp::EnsureGuestName() const {
    const std::string name = settings().getText(keys::kGuestNickName);
    if (device_id_.size() < 5 || !(name.empty() || RevealsDeviceId(name, device_id_))) return;
    if (name.empty()) settings().setText(keys::kGuestAvatar, "");
    settings().setText(keys::kGuestNickName, MakeGuestName(device_id_));
}

bool CMainApp::HasMadeUpGuestName() const {
    return settings().getText(keys::kGuestNickName) == MakeGuestName(device_id_);
}

void CMainApp::Configured(bool configured) {
    settings().setBool(keys::kConfigured, configured);
    if (configured) account_.SaveCredentials(settings_.user, settings_.password.PlainText());
}

void CMainApp::DoLogoutMainApp(bool relogin) {
    if (GetJabber().IsLoggedOut()) return;
    SignalLoggingOut();
    GetJabber().DoLogout(relogin);
}
