#pragma once

#include <string>

#include "controller/base/notice.h"
#include "controller/role.h"
#include "controller/screens/popup_type.h"

struct UserMigrateStruct;

namespace roles {

class Achievements;
class Configuring;
class Inventory;
class Invitations;
class Joining;
class Leaderboards;
class Navigation;
class SignIn;

// What the game does when a login has succeeded and when it has ended: all that it asks the server first, and whether
// and as whom to log in again.
class Connection : private Role {
public:
    Connection(const Basics& basics, SignIn& signIn, Navigation& navigation, Configuring& configuring, Joining& joining,
               Invitations& invitations, Leaderboards& leaderboards, Inventory& inventory, Achievements& achievements);

private:
    friend class SessionRelay;  // the session's news
    void OnStateChange();
    void OnLoggedIn();
    void OnLoggedOut(int error, int subcode, bool switchAccount);
    void onPacketReciptFailed(const std::string&) {}  // the session ends the login by itself
    void OnLoggingOut();
    void OnCheckForMaintenance();
    // The server offers to move what the player has won as a guest to the new account.
    void onMigrationInfoReceived(const UserMigrateStruct& offer);

    void showMessageDialog(POPUP_TYPE type, const std::string& text);  // about the login
    void migrateUser(bool migrate);
    void askForBelongings();
    void makeOwnRecord();
    void welcomeSocialLogin();
    void clearSessionAway();
    void continueAfterLogout(int error, int subcode, bool switchAccount);

    SignIn& signIn_;
    Navigation& navigation_;
    Configuring& configuring_;
    Joining& joining_;
    Invitations& invitations_;
    Leaderboards& leaderboards_;
    Inventory& inventory_;
    Achievements& achievements_;
    Notice notice_;  // about the login, until that has succeeded or ended
};

}  // namespace roles
