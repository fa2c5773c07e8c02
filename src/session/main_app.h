#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/core/main_thread.h"
#include "engine/device/device_clock.h"
#include "engine/device/files.h"
#include "engine/scene/node.h"
#include "session/chosen_account.h"
#include "session/friend_store.h"
#include "session/jabber.h"

// What the game needs beside the session: it knows who the player is and which server to use, and starts the right kind
// of login. The game's controller makes the one instance when the application is launched, connects to what the session
// and the server say, and calls StartApp. Main thread only.
class CMainApp final : public sigslot::has_slots<> {
public:
    CMainApp();
    ~CMainApp() override;  // and of the session
    CMainApp(const CMainApp&) = delete;

    // Fills in the login settings. No login starts here.
    void StartApp();

    // With Google, if that is the player's choice, else as a guest. Does nothing while a login lasts.
    //
    // Whoever hears of a logout may call this at once, however often logins fail: when several have failed in a row,
    // the next one waits longer and longer. One more call meanwhile, since the player asks for it or the network is
    // back, starts it at once.
    void DoLoginMainApp();
    void DoLogoutMainApp(bool relogin);
    sigslot::signal<> SignalLoggingOut;  // right before that

    void Configured(bool configured);  // keeps the login's user and password, if so

    // Whether to connect over TLS, from the next login on.
    void setUseTls(bool use_tls);
    void checkAndSetUseTlsAndServer();
    // Always those of the installation, whatever is asked for.
    void setTlsSupportedServer(const std::string& host = {}, int port = 0);
    void SetPlainSupportedServer(const std::string& host = {}, int port = 0);
    void ResetServers();

    CJabber& GetJabber() const { return *CJabber::getInstance(); }
    buzz::XmppClientSettings& GetClientSettings() { return settings_; }
    CFriendStore& GetFriendStore() { return friends_; }
    ChosenAccount& account() { return account_; }
    const std::string& GetDeviceId() const { return device_id_; }  // the guest's password

    static std::string GetImageCacheFilePath() { return engine::writableFolder(); }
    static std::int64_t GetUTCTimeIntervalSince1970() { return static_cast<std::int64_t>(engine::currentTime()); }

private:
    void LoggedIn() { account_.OnLoggedIn(); }
    void LoggedOut(int, int, bool) { friends_.ClearStore(); }

    bool MustLoginWait();
    void LogInWithGoogle();
    void LogInAsGuest();
    void NameGuest() const;

    buzz::XmppClientSettings settings_;
    CFriendStore friends_;
    ChosenAccount account_;
    std::string device_id_;
    talk_base::SocketAddress tls_server_;
    talk_base::SocketAddress plain_server_;
    engine::Ref<engine::Object> waiting_login_;  // owns the timer that starts it

public:  // Spare: nothing calls these.
    bool isUsingTLS() const { return settings_.use_tls; }
    talk_base::SocketAddress getTlsSupportedServer() const { return tls_server_; }
    talk_base::SocketAddress getPlainSupportedServer() const { return plain_server_; }
};

extern CMainApp* g_mainApp;  // null before the application is launched
