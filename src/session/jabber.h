#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <string>

#include "sdk/session_facts.h"
#include "session/login_pace.h"
#include "session/login_thread.h"
#include "session/purchases.h"
#include "session/session_messages.h"

struct JabberException : std::exception {
    const char* what() const noexcept override { return "Jabber not initialised. Call init() first"; }
};

// The player's session with the game server, one for the process. It logs in and out and tells what became of it; it
// belongs to the main thread, and so do its signals, unless they say otherwise.
//
//     CJabber* session = CJabber::getInstance();
//     session->SignalLoggedOut.connect(this, &App::LoggedOut);  // calls session->Clear(false), then logs in again
//     session->LoginGuest(device_id);
//     ...
//     session->StartNotifierTask([table] {  // a request of the game
//         auto* request = new game_tasks::LeaveGameTask;
//         request->LeaveGame(table);
//         request->Start();
//     });
//
// Each login has a LoginThread of its own, which lives until Clear. SessionMessages holds what else can be asked, and
// Purchases what is bought.
class CJabber final : public SessionMessages, private LoginListener {
public:
    // The settings are the caller's. Each login takes a copy, so they may change at any time, for the next one.
    static void init(buzz::XmppClientSettings& settings);
    static CJabber* getInstance();  // throws JabberException before init
    static bool isJabberInitialised();
    static void destruct();

    explicit CJabber(buzz::XmppClientSettings& settings);
    ~CJabber() override;

    // A login begins only when the one before has been cleared away; else the call is ignored.
    void LoginGuest(const std::string& device_id);
    void LoginGoogle(const std::string& user_id, const std::string& token);
    void DoNormalLogin();  // with the settings as they are

    // How long a login that nobody has asked for should wait, in milliseconds. 0 unless several have failed in a row.
    std::uint64_t PauseBeforeLogin() const { return pace_.PauseMilliseconds(); }

    // Ends the login. SignalLoggedOut then passes `relogin` on.
    void DoLogout(bool relogin);
    // By the player or the game, until the next login begins. One that ends without it has failed.
    bool IsLogoutRequested() const { return logout_requested_; }
    // For the end of the program: returns when the server has heard the last requests, after a second at most.
    void SayGoodbye();
    // Takes away what is left of the login; with `relogin` begins the next one. Call it when SignalLoggedOut comes.
    void Clear(bool relogin);

    bool IsLoggedIn() const { return GetJabberState() == buzz::XmppEngine::STATE_OPEN; }
    bool IsLoggedOut() const;
    // 0 idle, 1 connecting, 2 logging in, 3 logged in, 4 logged out. Also 1 while the news of an end is on its way.
    LoginThread::State GetJabberState() const;
    bool isMainThreadActive() const { return login_ != nullptr; }  // a login has its thread, and is not cleared away

    buzz::XmppClientSettings& GetSettings() const { return settings_; }
    buzz::Jid GetMyJid() const;  // empty unless logged in
    quobi::LoginType getLoginType() const { return login_type_; }

    // Runs the job on the XMPP thread, in the order of the calls. False when nobody is logged in: the job is dropped.
    // May be called on the XMPP thread too.
    bool StartNotifierTask(std::function<void()> job) override;
    void SetPresence();  // once more

    Purchases& purchases() { return purchases_; }

    sigslot::signal<> SignalStateChange;
    sigslot::signal<> SignalLoggedIn;
    sigslot::signal<int /*error, XmppEngine::Error*/, int /*subcode*/, bool /*relogin*/> SignalLoggedOut;
    sigslot::signal<> SignalMaintenance;  // no address of the server answers: the login ends
    // Something was not answered in time, and the login ends for it.
    sigslot::signal<const std::string& /*text*/> SignalPacketReceiptFailed;
    sigslot::signal<const std::string& /*class of the request*/> SignalTimedOutTask;

private:
    void LogIn(quobi::LoginType type, const std::string& user, const std::string& password);
    void InstallNotify() const;
    void LoginNotify() const;
    static void OnNetworkChanged(bool online);

    // LoginListener
    void InitListeners() override { StartListeners(); }
    void OnLoginProgress() override { SignalStateChange(); }
    void OnLoginOpen() override;
    void OnLoginTimeout(const std::string& task) override;
    void OnLoginEnd(const LoginEnd& end) override;

    void HandleLoggedIn();
    void HandleLoggedOut();

    std::unique_ptr<LoginThread> login_;
    quobi::LoginType login_type_ = quobi::LoginType::None;
    LoginPace pace_;
    bool logout_requested_ = false;
    bool relogin_ = false;  // what SignalLoggedOut will say
    Purchases purchases_{settings_};

public:  // Spare: nothing calls these.
    void LoginFacebook(const std::string& user, const std::string& token);
    void LoginGuest(const std::string& user, const std::string& password);  // both as they are; deprecated
    void DoLogin() { DoNormalLogin(); }
    bool IsLoggingIn() const { return !IsLoggedIn() && !IsLoggedOut(); }
    buzz::Jid getBaseServer() const { return buzz::Jid(settings_.host); }
    std::string getLoginTypeValue() const { return quobi::getLoginTypeValue(login_type_); }
};
