#pragma once

#include <string>

// What became of the invitations that the player sent to friends.
struct FriendChallengeStruct {
    std::string error;
};

// Somebody invites the player to a table.
struct GameChallengeStruct {
    std::string tableId;
    std::string sender;
    std::string senderName;
    std::string message;
    std::string tableType;
    std::string ticketCost;
    std::string gotoUrl;
    std::string popupMessage;
    std::string entryKey;
    std::string tablePassword;
    std::string tableOwner;
    bool destroy = false;  // the invitation has ended
};

// A friend's answer to the player's invitation.
struct InvitationResponseStruct {
    std::string playerId;
    std::string reply;
};
