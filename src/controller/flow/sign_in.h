#pragma once

#include <functional>
#include <string>

#include "controller/role.h"

namespace roles {

// The player's choice of an account, and the way to its first login. A login that lasts is ended first; what the player
// has chosen follows when it has ended, however it does.
class SignIn : private Role {
public:
    explicit SignIn(const Basics& basics) : Role(basics) {}

    void doGoogleLogin();  // from any other account, and from any table
    void doGuestLogin();
    void socialLoginDone(bool success);  // after a failure the account before comes back
    void logoutFromGoogle();
    void logout();  // a guest's login follows

private:
    friend class Connection;
    // False when the login has not ended for the player's choice.
    bool followChoice();

    void leaveFor(std::function<void()> next);  // which comes when no login lasts any more
    void loginViaGoogle();                      // signs in at Google, then at the game's server
    void onGoogleSignIn(bool connected);
    void fail(const std::string& reason);

    std::function<void()> next_;  // null while the same player is to come back
};

}  // namespace roles
