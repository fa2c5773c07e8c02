#pragma once

#include <string>

#include "app/referee.h"
#include "app/visitor.h"
#include "device/java_device.h"
#include "practice/house/chance.h"
#include "screens/screen_world.h"

// Changes the account of a story's player, because the player or the server wants that. In most cases, something on the
// screen still belongs to the previous account.
class AccountChanges {
public:
    AccountChanges(ScreenWorld& world, JavaDevice& phone, Visitor& visitor, Referee& referee, practice::Chance& dice)
        : world_(world), phone_(phone), visitor_(visitor), referee_(referee), dice_(dice) {}

    void loseAccount();
    // Cuts the connection, and rejects the next login or all further logins.
    void beRefused();
    // Signs in with one of two accounts, sometimes right after the loss of the other one.
    void chooseGoogle();
    void leaveGoogle();
    // Offers the transfer of a guest's winnings to the account, while other things happen.
    void beOfferedWinnings();
    // Completes a purchase of the guest after the change to a Google account.
    void payAsGuest();

private:
    void leaveSomethingOpen();
    void tell(const std::string& type, const std::string& fields);
    void hesitate();
    void wait(float seconds);
    void becomeGuest();  // Call it when the player or the server ends the login.
    void takeAccount();
    void playAtGoogle();
    void bringPurchaseOf(const std::string& buyer);
    void endProgram();
    void signIn(const std::string& player, bool isSlow);
    bool isAtGoogle() const;

    ScreenWorld& world_;
    JavaDevice& phone_;
    Visitor& visitor_;
    Referee& referee_;
    practice::Chance& dice_;
};
