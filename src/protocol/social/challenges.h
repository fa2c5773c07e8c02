#pragma once

#include <string>
#include <vector>

// Invitations and challenges between players. Plain records: read on the XMPP thread, then owned by whoever gets them
// on the main thread.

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

// What became of the player's answer to an invitation.
struct FriendChallengeReplyStruct {
    bool notAccepted = false;  // the player has no seat there
    std::string error;
};

// The invitations that came while the player was away.
struct OfflineInvitations {
    std::vector<GameChallengeStruct> invitations;
    std::string error;
};

// Where somebody plays whom the player could challenge.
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
