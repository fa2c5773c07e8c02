#include "session/jabber.h"

#include <chrono>
#include <utility>

#include "platform/device/device_helper.h"
#include "platform/device/push_notification_helper.h"
#include "platform/log.h"
#include "platform/text/md5.h"
#include "sdk/analytics_handler.h"
#include "talk/clock.h"
#include "xmpp/ssl_adapter.h"

using quobi::AnalyticsHandler;
using quobi::DeviceHelper;
using quobi::InstallTracker;
using quobi::LoginType;

namespace {

void LogStep(const char* step) { quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "JABBER", "%s", step); }

// Returns the pointer that owns the only session. This pointer is never deleted, so that the session is not destroyed
// when the process exits. The session's destructor may need the Java VM, which may have ended by then.
std::unique_ptr<CJabber>& Instance() {
    static auto* const instance = new std::unique_ptr<CJabber>;
    return *instance;
}

}  // namespace

void CJabber::init(buzz::XmppClientSettings& settings) {
    destruct();
    Instance() = std::make_unique<CJabber>(settings);
}

CJabber* CJabber::getInstance() {
    if (!Instance()) throw JabberException();
    return Instance().get();
}

bool CJabber::isJabberInitialised() { return Instance() != nullptr; }

void CJabber::destruct() { Instance().reset(); }

CJabber::CJabber(buzz::XmppClientSettings& settings) : SessionMessages(settings) {
    talk_base::InitializeSSL();
    if (settings_.app_name.empty()) settings_.app_name = DeviceHelper::getInstance()->getAppName();
    quobi::sessionInfo() = {.IsLoggedIn = [this] { return IsLoggedIn(); },
                            .getUserID = [this] { return GetMyJid().node(); },
                            .getToken = [this] { return settings_.password.PlainText(); },
                            .getLoginType = [this] { return login_type_; }};
    quobi::PushNotificationHelper::getInstance()->m_setPushToken = [this](const std::string& token) {
        SetPushToken(token);
    };
    main_thread_.post([] {
        AnalyticsHandler::getInstance()->initialize();
        DeviceHelper::getInstance()->SetNetworkChangeListener(&CJabber::OnNetworkChanged);
    });
    InstallNotify();
}

CJabber::~CJabber() {
    Clear(false);
    quobi::sessionInfo() = {};
    quobi::PushNotificationHelper::getInstance()->m_setPushToken = nullptr;
    AnalyticsHandler::getInstance()->stop();
}

void CJabber::InstallNotify() const {
    main_thread_.post([] { AnalyticsHandler::getInstance()->notifyServer(InstallTracker::RequestType::Install, ""); });
}

void CJabber::LoginNotify() const {
    main_thread_.post([] { AnalyticsHandler::getInstance()->notifyServer(InstallTracker::RequestType::Login, ""); });
}

// Clears the cached server addresses, because the server may have other addresses in the new network.
void CJabber::OnNetworkChanged(bool) { talk_base::SocketAddress::clearCache(); }

void CJabber::LoginGuest(const std::string& device_id) {
    LogStep("Performing Guest Login");
    LogIn(LoginType::Guest, quobi::md5(device_id), device_id);
}

void CJabber::LoginGoogle(const std::string& user_id, const std::string& token) {
    LogStep("Performing Google Login");
    LogIn(LoginType::Google, quobi::md5(user_id), token);
}

void CJabber::LogIn(LoginType type, const std::string& user, const std::string& password) {
    if (isMainThreadActive()) {
        LogStep(IsLoggedOut() ? "Returning as Mainthread is not fully Destroyed" : "Returning as Not LoggedOut");
        return;
    }
    settings_.user = user;
    settings_.password = talk_base::CryptString(password);
    DoNormalLogin();
    login_type_ = type;
}

void CJabber::DoNormalLogin() {
    if (isMainThreadActive()) return;
    quobi::IAPurchaser::GetInstance()->Load(settings_.store_public_key);
    is_logout_requested_ = false;
    // After a restart of the server, all players return at once, and each login may take more than 30 seconds. Each
    // attempt that the game gives up costs the server the same work again, so later attempts get more time.
    const std::uint64_t timeout_ms = unaccepted_login_count_ < 2 ? 30'000 : 60'000;
    login_thread_ = std::make_unique<LoginThread>(settings_, timeout_ms, static_cast<LoginListener&>(*this));
    login_thread_->Connect();
}

void CJabber::DoLogout(bool relogin) {
    is_logout_requested_ = true;
    should_relogin_ = relogin;
    if (login_thread_) login_thread_->Disconnect();
}

void CJabber::DisconnectAtExit() {
    if (login_thread_) login_thread_->Disconnect().wait_for(std::chrono::seconds(1));
}

void CJabber::Clear(bool relogin) {
    if (login_thread_) {
        // Stop the thread before the reset, because its last jobs may still use `login_thread_`.
        login_thread_->Stop();
        login_thread_.reset();
        // If the login was still active, OnLoggedOut() has not called HandleLoggedOut() yet. A second call does no
        // harm.
        HandleLoggedOut();
    }
    if (relogin) DoNormalLogin();
}

bool CJabber::IsLoggedOut() const {
    const LoginThread::State state = GetJabberState();
    return state == buzz::XmppEngine::STATE_NONE || state == buzz::XmppEngine::STATE_CLOSED;
}

LoginThread::State CJabber::GetJabberState() const {
    return login_thread_ ? login_thread_->GetState() : buzz::XmppEngine::STATE_NONE;
}

buzz::Jid CJabber::GetMyJid() const { return IsLoggedIn() ? login_thread_->GetMyJid() : buzz::Jid(); }

bool CJabber::StartNotifierTask(std::function<void()> job) {
    return login_thread_ && login_thread_->RunJobIfLoggedIn(std::move(job));
}

void CJabber::SetPresence() {
    if (login_thread_) login_thread_->SendPresence();
}

void CJabber::OnLoginSucceeded() {
    login_backoff_.OnLoginSucceeded(talk_base::Time());
    unaccepted_login_count_ = 0;
    SignalStateChange();
    SignalLoggedIn();
    HandleLoggedIn();
}

void CJabber::OnServerTimeout(const std::string& unanswered_request_class) {
    SignalPacketReceiptFailed("timeout task name: " +
                              (unanswered_request_class.empty() ? " nullptr" : unanswered_request_class));
    if (!unanswered_request_class.empty()) SignalTimedOutTask(unanswered_request_class);
}

void CJabber::OnLoggedOut(const LogoutReason& reason) {
    HandleLoggedOut();
    if (reason.was_logging_in) ++unaccepted_login_count_;
    if (is_logout_requested_) {
        login_backoff_ = {};  // A requested logout is not a failure, so the next login does not have to wait.
    } else {
        login_backoff_.OnLoginFailed(talk_base::Time());
        // After a rejected login, the value is true, because another account may be accepted. It is false if this is
        // not the first failure since the last successful login.
        should_relogin_ = reason.error == buzz::XmppEngine::ERROR_NOT_AUTHORIZED && !login_backoff_.HasRetryFailed();
    }
    SignalStateChange();
    if (reason.has_no_server_left) SignalMaintenance();
    SignalLoggedOut(reason.error, reason.subcode, should_relogin_);
}

void CJabber::HandleLoggedIn() {
    // Reads these values only to store them in the cache of DeviceHelper. Threads that are not attached to the Java VM
    // can read only cached values.
    DeviceHelper& device = *DeviceHelper::getInstance();
    device.getAndroidId();
    device.getDeviceOEM();
    device.getOperator();
    LoginNotify();
    AnalyticsHandler::getInstance()->setSessionStartTime();
    purchases_.OnLoggedIn(GetMyJid());
}

void CJabber::HandleLoggedOut() {
    login_type_ = LoginType::None;
    purchases_.OnLoggedOut();
}

void CJabber::LoginGuest(const std::string& user, const std::string& password) {
    LogStep("Performing Guest Login (deprecated)");
    LogIn(LoginType::Guest, user, password);
}

void CJabber::LoginFacebook(const std::string& user, const std::string& token) {
    LogStep("Performing Facebook Login");
    LogIn(LoginType::Facebook, user, token);
}
