#pragma once

#include <functional>
#include <optional>
#include <string>

#include "controller/role.h"

namespace roles {

// Logs the player in with the account that they choose. Also logs them out.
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

    struct GoogleAccount {
        std::string userId, token;
    };

    void logOutThen(std::function<void()> action);
    void loginViaGoogle();  // signs in with Google, then logs in to the game server
    void onGoogleSignIn(bool connected);
    void reportFailedGoogleSignIn(const std::string& reason);
    // Returns the account with which the player has signed in at Google, or nullopt if the sign-in has failed.
    static std::optional<GoogleAccount> readGoogleAccount(bool connected);

    std::function<void()> actionAfterLogout_;  // runs after the logout, or null

public:  // The rest of this class is unused so far, but kept for later features.
    // Does not end the current login.
    void doGuestLogin();
};

}  // namespace roles
