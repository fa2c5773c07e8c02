#pragma once

#include <string>

#include "app/consistency_checker.h"
#include "app/simulated_player.h"
#include "device/java_device.h"
#include "practice/state/random_source.h"
#include "screens/screen_world.h"

// Changes the account of a story's player, because the player or the server wants that. In most cases, something on the
// screen still belongs to the previous account.
class AccountChanges {
public:
    AccountChanges(ScreenWorld& world, JavaDevice& phone, SimulatedPlayer& player, ConsistencyChecker& checker,
                   practice::RandomSource& random)
        : world_(world), phone_(phone), player_(player), checker_(checker), random_(random) {}

    void loseAccountToOtherDevice();
    // Cuts the connection, and rejects the next login or all further logins.
    void rejectLogin();
    // Signs in with one of two accounts, sometimes right after the loss of the other one.
    void switchToGoogleAccount();
    void logOutFromGoogle();
    // Offers the transfer of a guest's winnings to the account, while other things happen.
    void offerMigration();
    // Completes a purchase of the guest after the change to a Google account.
    void completeGuestPurchase();

private:
    void openAccountRelatedItem();
    void pushAdminMessage(const std::string& type, const std::string& fields);
    void delayAnswer();
    void wait(float seconds);
    void expectGuestAccount();  // Call it when the player or the server ends the login.
    void endLoginByOtherDevice();
    void playWithGoogleAccount();
    void completePurchaseOf(const std::string& buyer);
    void restartProgram();
    void signIn(const std::string& player, bool isSlow);
    bool isGooglePlayer() const;

    ScreenWorld& world_;
    JavaDevice& phone_;
    SimulatedPlayer& player_;
    ConsistencyChecker& checker_;
    practice::RandomSource& random_;
};
