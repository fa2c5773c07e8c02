#pragma once

#include "controller/role.h"

namespace roles {

// The player's choice of how to log in, and the way to the next login when that changes. It outlasts every end of a
// login but two: the server has refused the account, or reported it in use elsewhere.
class SignIn : private Role {
public:
    explicit SignIn(const Basics& basics);

    void doGuestLogin();
    void socialLoginDone(bool success);  // after a failure the player is a guest
    void logoutFromGoogle();
    void logout();  // a guest's login follows

private:
    friend class SessionRelay;  // the session's news
    friend class Connection;
    void setLoginInProgress(bool inProgress) { loginInProgress_ = inProgress; }
    // Logs out; continueAfterSwitch then signs in at Google.
    void switchToGoogle();
    // After a logout that was meant to lead to another account.
    void continueAfterSwitch();

    friend class Navigation;
    void loginViaGoogle();  // signs in at Google, then at the game's server

    void onGoogleSignIn(bool connected);

    bool loginInProgress_ = false;
    bool loginSwitchRequested_ = false;
};

}  // namespace roles
