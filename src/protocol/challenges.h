#pragma once

#include <string>

// What became of the invitations that the player sent to friends.
struct FriendChallengeStruct {
    std::string error;
};
