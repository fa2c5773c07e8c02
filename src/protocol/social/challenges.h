#pragma once

#include <string>
#include <vector>

// Records about invitations and challenges between players. Those from the server are created on the XMPP thread and
// passed to the main thread.

// The table's reply after the player has invited friends.
struct FriendChallengeStruct {
    std::string error;
};

// An invitation to a table or a tournament.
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
    bool destroy = false;  // true if the invitation has been withdrawn
};

// A friend's reply to the player's invitation.
struct InvitationResponseStruct {
    std::string playerId;
    std::string reply;
};

// The table's reply after the player has accepted or rejected an invitation.
struct FriendChallengeReplyStruct {
    bool isRejected = false;  // true if the table refuses to give the player a seat
    std::string error;
};

// The invitations that the player has missed.
struct OfflineInvitations {
    std::vector<GameChallengeStruct> invitations;
    std::string error;
};

// Another player, and the table at which this player has a seat, if any.
struct HeadToHeadChallengeStruct {
    std::string playerId;
    std::string tableId;
    std::string worstString;
    std::string tableType;
    std::string gameId;
};

struct HeadToHeadChallengeInfo {
    std::vector<HeadToHeadChallengeStruct> players;
    std::string error;
};
