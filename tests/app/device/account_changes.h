#pragma once

#include <string>

#include "app/referee.h"
#include "app/visitor.h"
#include "device/java_device.h"
#include "practice/house/chance.h"
#include "screens/screen_world.h"

// The player of a story becomes another one, by choice or because the server wants it so, and mostly with something on
// the screen that was meant for the one before.
class AccountChanges {
public:
    AccountChanges(ScreenWorld& world, JavaDevice& phone, Visitor& visitor, Referee& referee, practice::Chance& dice)
        : world_(world), phone_(phone), visitor_(visitor), referee_(referee), dice_(dice) {}

    void loseAccount();   // to another phone
    void beRefused();     // after a cut line, once or for good
    void chooseGoogle();  // one of two accounts, now and then right after the other was lost
    void leaveGoogle();
    void beOfferedWinnings();  // of the guest, while other things happen
    void payAsGuest();         // and take the winnings along

private:
    void leaveSomethingOpen();
    void tell(const std::string& type, const std::string& fields);
    void hesitate();
    void wait(float seconds);
    void becomeGuest();  // the server or the player has seen to it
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
