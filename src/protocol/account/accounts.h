#pragma once

#include <string>
#include <vector>

// The deletion of an account, and the move of a guest's winnings to one. Plain records: read on the XMPP thread, then
// owned by whoever gets them on the main thread.

struct PopUpButton {
    std::string buttontext;
    std::string actionlink;
};

// The player's account is about to be deleted. The server says so on its own, and when asked to delete or keep it.
struct AccountDeletionRequest {
    std::string message1;
    std::string message2;  // "time" in it stands for the time that is left
    std::string heading1;
    std::string heading2;
    std::string error;
    double received_at = 0;  // both in seconds since 1970 on the device's clock
    double deadline = 0;
    std::vector<PopUpButton> button1;
    std::vector<PopUpButton> button2;
    bool reject = false;  // the player keeps the account
};

// The server offers to move what a guest has won to the account that has just logged in.
struct UserMigrateStruct {
    std::string message;
    std::string info;
};

// What became of the player's answer to that offer.
struct UserExistStruct {
    std::string error;
    bool is_final = false;
};
