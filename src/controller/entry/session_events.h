#pragma once

#include <string>

#include "controller/base/notice.h"
#include "controller/role.h"
#include "controller/screens/popup_type.h"

struct UserMigrateStruct;

namespace roles {

class Achievements;
class ConfigLoader;
class Inventory;
class Invitations;
class SeatManager;
class Leaderboards;
class Navigation;
class SignIn;

// Handles the start and the end of each login. After a login, requests the data that the player needs first. After a
// logout, decides which account logs in next.
class SessionEvents : private Role {
public:
    SessionEvents(const CommonRoles& commonRoles, SignIn& signIn, Navigation& navigation, ConfigLoader& configLoader,
                  SeatManager& seatManager, Invitations& invitations, Leaderboards& leaderboards, Inventory& inventory,
                  Achievements& achievements);

private:
    friend class SessionRelay;  // calls the private event handlers
    void OnStateChange();
    void OnLoggedIn();
    void OnLoggedOut(int error, int subcode, bool switchAccount);
    void onPacketReciptFailed(const std::string&) {}  // does nothing, because the session ends the login itself
    void OnLoggingOut();
    void OnCheckForMaintenance();
    // Called when the server offers to move a guest's winnings to the player's account.
    void onMigrationInfoReceived(const UserMigrateStruct& offer);

    void showMessageDialog(POPUP_TYPE type, const std::string& text);  // shows a message about the login or logout
    void migrateUser(bool migrate);
    void requestAccountData();
    void createOwnPlayerRecord();
    void saveLoginRewardFlag();
    void cleanUpSession();
    void logInAfterLogout(int error, int subcode, bool switchAccount);

    SignIn& signIn_;
    Navigation& navigation_;
    ConfigLoader& configLoader_;
    SeatManager& seatManager_;
    Invitations& invitations_;
    Leaderboards& leaderboards_;
    Inventory& inventory_;
    Achievements& achievements_;
    Notice loginNotice_;  // the message about the current login or logout
};

}  // namespace roles
