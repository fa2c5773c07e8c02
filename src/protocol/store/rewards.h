#pragma once

#include <string>

// Rewards for videos and invitations. Plain records: read on the XMPP thread, then owned by whoever gets them on the
// main thread.

struct RewardForVideoStruct {
    std::string amount;
    std::string error;
};

// A friend whom the player has invited to the game.
struct EnergyRewardStruct {
    std::string id;  // a JID, or what the phone's contacts call the friend
    std::string name;
    std::string imageurl;
};

struct ShareViaRewardStruct {
    std::string error;
};
