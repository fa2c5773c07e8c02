#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <string>

#include "sdk/session_info.h"
#include "session/login_backoff.h"
#include "session/login_thread.h"
#include "session/purchases.h"
#include "session/session_messages.h"

struct JabberException : std::exception {
    const char* what() const noexcept override { return "Jabber not initialised. Call init() first"; }
};

// The player's session with the game server. There is one for the whole process. It logs in and out and reports the
// result. It belongs to the main thread and emits its signals there, unless a comment says otherwise.
//
//     CJabber* session = CJabber::getInstance();
//     session->SignalLoggedOut.connect(this, &App::LoggedOut);  // calls session->Clear(false), then logs in again
//     session->LoginGuest(device_id);
//     ...
//     session->StartNotifierTask([table] {  // sends a request of the game
//         auto* request = new game_tasks::LeaveGameTask;
//         request->LeaveGame(table);
//         request->Start();
//     });
//
// Each login has its own LoginThread, which exists until Clear(). The base class SessionMessages contains the session's
// other requests, and Purchases handles the in-app purchases.
class CJabber final : public SessionMessages, private LoginListener {
public:
    // The settings must outlive the session. Each connection uses its own copy, so a change of the address or the
    // account takes effect at the next login.
    static void init(buzz::XmppClientSettings& settings);
    static CJabber* getInstance();  // Throws JabberException if there is no session.
    static bool isJabberInitialised();
    static void destruct();

    explicit CJabber(buzz::XmppClientSettings& settings);
    ~CJabber() override;

    // Each of these functions starts a login. They do nothing until Clear() has removed the previous login.
    void LoginGuest(const std::string& device_id);
    void LoginGoogle(const std::string& user_id, const std::string& token);
    void DoNormalLogin();  // Uses the current settings.

    // Returns how long an automatic login should wait. LoginBackoff calculates this delay.
    std::uint64_t LoginDelayMilliseconds() const { return login_backoff_.DelayMilliseconds(); }

    // Ends the login. SignalLoggedOut then reports the value of `relogin`.
    void DoLogout(bool relogin);
    // Returns whether DoLogout() was called since the last login began.
    bool IsLogoutRequested() const { return is_logout_requested_; }
    // Disconnects at the end of the program. Waits until the server has received the last requests, but at most one
    // second.
    void DisconnectAtExit();
    // Removes the login, even if it has not ended yet. Starts the next one if `relogin` is true. Call this when
    // SignalLoggedOut is emitted.
    void Clear(bool relogin);

    bool IsLoggedIn() const { return GetJabberState() == buzz::XmppEngine::STATE_OPEN; }
    bool IsLoggedOut() const;
    // Returns 0 if there is no login, 1 when connecting, 2 when logging in, 3 when logged in, and 4 when logged out.
    // Also returns 1 after a login has ended, until the main thread handles this event.
    LoginThread::State GetJabberState() const;
    // Returns whether there is a login that Clear() has not removed yet.
    bool isMainThreadActive() const { return login_thread_ != nullptr; }

    buzz::XmppClientSettings& GetSettings() const { return settings_; }
    buzz::Jid GetMyJid() const;  // empty unless logged in

    // Runs the job on the XMPP thread, after the jobs of earlier calls. Returns false and drops the job if no player is
    // logged in. Also drops the job if the login ends before it has run. May also be called on the XMPP thread.
    bool StartNotifierTask(std::function<void()> job) override;
    void SetPresence();  // Sends the presence again.

    Purchases& purchases() { return purchases_; }

    sigslot::signal<> SignalStateChange;
    sigslot::signal<> SignalLoggedIn;
    sigslot::signal<int /*error, XmppEngine::Error*/, int /*subcode*/, bool /*relogin*/> SignalLoggedOut;
    // Emitted before SignalLoggedOut if no address of the server is left to try.
    sigslot::signal<> SignalMaintenance;
    // The server could not be reached or did not reply in time, so the login ends.
    sigslot::signal<const std::string& /*text*/> SignalPacketReceiptFailed;
    sigslot::signal<const std::string& /*class of the request*/> SignalTimedOutTask;  // only if a request has timed out

private:
    void LogIn(quobi::LoginType type, const std::string& user, const std::string& password);
    void InstallNotify() const;
    void LoginNotify() const;
    static void OnNetworkChanged(bool online);

    // Implementation of LoginListener
    void InitListeners() override { StartListeners(); }
    void OnLoginProgress() override { SignalStateChange(); }
    void OnLoginSucceeded() override;
    void OnServerTimeout(const std::string& unanswered_request_class) override;
    void OnLoggedOut(const LogoutReason& reason) override;

    void HandleLoggedIn();
    void HandleLoggedOut();

    std::unique_ptr<LoginThread> login_thread_;
    quobi::LoginType login_type_ = quobi::LoginType::None;
    LoginBackoff login_backoff_;
    // The attempts since the last successful login that have reached the server. Others, such as those without a
    // network, do not show that the server needs more time.
    int unaccepted_login_count_ = 0;
    bool is_logout_requested_ = false;
    bool should_relogin_ = false;  // the value that SignalLoggedOut will report
    Purchases purchases_{settings_};

public:  // The rest of this class is unused so far, but kept for later features.
    void LoginFacebook(const std::string& user, const std::string& token);
    // Deprecated. Logs in as a guest with this user name and password.
    void LoginGuest(const std::string& user, const std::string& password);
    void DoLogin() { DoNormalLogin(); }
    bool IsLoggingIn() const { return !IsLoggedIn() && !IsLoggedOut(); }
    buzz::Jid getBaseServer() const { return buzz::Jid(settings_.host); }
    quobi::LoginType getLoginType() const { return login_type_; }
    std::string getLoginTypeValue() const { return quobi::getLoginTypeValue(login_type_); }
};
