#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "controller/role.h"

namespace roles {

// Logs the player in with the account that they choose. Also logs them out, and renews an expired Google token.
class SignIn : private Role {
public:
    explicit SignIn(const CommonRoles& commonRoles) : Role(commonRoles) {}

    void doGoogleLogin();  // also works while the player is at a table or logged in with another account
    // Logs in with the selected account. If `success` is false, this is still the previous account.
    void socialLoginDone(bool success);
    void logoutFromGoogle();
    void logout();  // logs in as a guest afterwards

private:
    friend class SessionEvents;
    // Runs the action that was passed to logOutThen(), and removes it. Returns false if there is no such action.
    bool runActionAfterLogoutIfAny();
    // Called when the server has refused the login of a Google account. If the token may have expired, requests a new
    // one from Google, and then logs in with it. Until then, the game does not log in. Drops the request if the player
    // chooses an account. Returns false if the token cannot be renewed.
    //
    // Calls `onFailure` if Google has no new token for this account or does not answer in time. But if the phone has no
    // network by then, logs in with the old token again.
    bool renewGoogleToken(std::function<void()> onFailure);
    // Logs in at once, even after repeated failures. CMainApp::DoLoginMainApp() would delay the login then.
    static void logInWithoutDelay();

    struct GoogleAccount {
        std::string userId, token;
    };
    struct TokenRenewal {
        std::function<void()> onFailure;
        std::shared_ptr<const void> loginBlock;
        std::uint64_t requestTimeMs;  // on the clock of talk_base::Time()
        Timers timers = {};
        quobi::MainThreadDispatcher dispatcher = {};  // drops Google's answer if it arrives too late
    };

    void logOutThen(std::function<void()> action);
    void loginViaGoogle();  // signs in with Google, then logs in to the game server
    void onGoogleSignIn(bool connected);
    void reportFailedGoogleSignIn(const std::string& reason);
    void finishTokenRenewal(const std::optional<GoogleAccount>& account);
    // Returns the account with which the player has signed in at Google, or nullopt if the sign-in has failed.
    static std::optional<GoogleAccount> readGoogleAccount(bool connected);

    std::function<void()> actionAfterLogout_;   // runs after the logout, or null
    std::optional<TokenRenewal> tokenRenewal_;  // exists while the game waits for a new token

public:  // The rest of this class is unused so far, but kept for later features.
    // Does not end the current login.
    void doGuestLogin();
};

}  // namespace roles
