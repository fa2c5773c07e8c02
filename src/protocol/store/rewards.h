#pragma once

#include <string>

// Records about the rewards for videos and invitations. They are created on the XMPP thread and passed to the main
// thread.

struct RewardForVideoStruct {
    std::string amount;
    std::string error;
};

// A friend whom the player has invited to the game, and for whom the player requests a reward.
struct EnergyRewardStruct {
    std::string id;  // a JID, or the name of the friend in the phone's contacts
    std::string name;
    std::string imageurl;
};

struct ShareViaRewardStruct {
    std::string error;
};
