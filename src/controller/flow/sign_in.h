#pragma once

#include <functional>
#include <string>

#include "controller/role.h"

namespace roles {

// Logs the player in with the account that they choose. If another login is active, ends that login first. The new
// login starts when the old one has ended for any reason.
class SignIn : private Role {
public:
    explicit SignIn(const Basics& basics) : Role(basics) {}

    void doGoogleLogin();  // also works while another account is logged in or at a table
    void doGuestLogin();
    void socialLoginDone(bool success);  // logs in, after a failure with the previous account
    void logoutFromGoogle();
    void logout();  // logs in as a guest afterwards

private:
    friend class Connection;
    // Runs the action that waits for the end of the login. Returns false if there is none.
    bool followChoice();

    // Ends the current login, then runs `action`.
    void leaveFor(std::function<void()> next);
    void loginViaGoogle();  // signs in with Google, then logs in to the game server
    void onGoogleSignIn(bool connected);
    void fail(const std::string& reason);

    std::function<void()> next_;  // runs after the logout; null if the same account logs in again
};

}  // namespace roles
