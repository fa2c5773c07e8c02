#pragma once

#include <string>
#include <vector>

// Records about the deletion of an account and the transfer of a guest's winnings. Those from the server are created on
// the XMPP thread and passed to the main thread.

struct PopUpButton {
    std::string buttontext;
    std::string actionlink;
};

// The planned deletion of the player's account. The server sends this record as a push, and also as the reply when the
// player requests or cancels the deletion.
struct AccountDeletionRequest {
    std::string message1;
    std::string message2;  // The word "time" is replaced by the remaining time.
    std::string heading1;
    std::string heading2;
    std::string error;
    // Both times are in seconds since 1970 on the device's clock.
    double received_at = 0;
    double deadline = 0;
    std::vector<PopUpButton> button1;
    std::vector<PopUpButton> button2;
    bool reject = false;  // true if the player has cancelled the deletion, so that the account is kept
};

// The server's offer to transfer a guest's winnings to the player's account.
struct UserMigrateStruct {
    std::string message;
    std::string info;
};

// The server's reply after the player has accepted or rejected the transfer.
struct UserExistStruct {
    std::string error;
    bool is_final_rejection = false;
};
