#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/core/main_thread.h"
#include "engine/device/device_clock.h"
#include "engine/device/files.h"
#include "engine/scene/node.h"
#include "session/account_selection.h"
#include "session/friend_store.h"
#include "session/jabber.h"

// Knows the player's account and the server, and starts the correct kind of login. Owns the session, the settings of
// its logins, and the friends. The game's controller creates the only object when the application is launched, connects
// to the signals of the session, and calls StartApp(). Main thread only.
class CMainApp final : public sigslot::has_slots<> {
public:
    CMainApp();
    ~CMainApp() override;  // also destroys the session
    CMainApp(const CMainApp&) = delete;

    // Fills in the login settings. Does not start a login.
    void StartApp();

    // Logs in with Google if the player has selected this, otherwise as a guest. Does nothing while the player is
    // logged in or logging in.
    //
    // After several failed logins in a row, this function delays the next login, longer each time. So it may be called
    // after every logout. A second call during the delay starts the login immediately. This is useful when the player
    // requests the login, or when the network is available again.
    void DoLoginMainApp();
    // Prevents logins as long as the returned object exists. DoLoginMainApp() does nothing then.
    [[nodiscard]] std::shared_ptr<const void> BlockLogins();
    void DoLogoutMainApp(bool relogin);
    sigslot::signal<> SignalLoggingOut;  // emitted before DoLogoutMainApp() logs out

    // Saves the flag. If it is true, also saves the user name and password that the login settings contain.
    void Configured(bool configured);

    // Sets whether the next logins use TLS.
    void setUseTls(bool use_tls);
    void checkAndSetUseTlsAndServer();
    // These functions read the server addresses from the deployment settings. The arguments are ignored.
    void setTlsSupportedServer(const std::string& host = {}, int port = 0);
    void SetPlainSupportedServer(const std::string& host = {}, int port = 0);
    void ResetServers();

    CJabber& GetJabber() const { return *CJabber::getInstance(); }
    buzz::XmppClientSettings& GetClientSettings() { return settings_; }
    CFriendStore& GetFriendStore() { return friends_; }
    AccountSelection& account() { return account_; }
    const std::string& GetDeviceId() const { return device_id_; }  // also the guest's password
    // Makes up a name for the guest if none is saved, or if the saved name reveals the device id.
    void EnsureGuestName() const;
    // Returns whether the saved name of the guest was made up by the game, and not chosen by the player.
    bool HasMadeUpGuestName() const;

    static std::string GetImageCacheFilePath() { return engine::writableFolder(); }
    static std::int64_t GetUTCTimeIntervalSince1970() { return static_cast<std::int64_t>(engine::unixTime()); }

private:
    void LoggedIn() { account_.OnLoggedIn(); }
    void LoggedOut(int, int, bool) { friends_.ClearStore(); }

    bool DelayLoginIfNeeded();
    void LogInWithGoogle();
    void LogInAsGuest();

    buzz::XmppClientSettings settings_;
    CFriendStore friends_;
    AccountSelection account_;
    std::string device_id_;
    talk_base::SocketAddress tls_server_;
    talk_base::SocketAddress unencrypted_server_;
    engine::Ref<engine::Object> login_timer_;  // owns the timer of a delayed login, otherwise null
    std::weak_ptr<const void> login_block_;    // what BlockLogins() has returned last

public:  // The rest of this class is unused so far, but kept for later features.
    bool isUsingTLS() const { return settings_.use_tls; }
    talk_base::SocketAddress getTlsSupportedServer() const { return tls_server_; }
    talk_base::SocketAddress getPlainSupportedServer() const { return unencrypted_server_; }
};

extern CMainApp* g_mainApp;  // null while no CMainApp exists
