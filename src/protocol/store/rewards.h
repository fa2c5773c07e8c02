#pragma once

#include <string>

// Records about rewards for videos, and about asking friends for energy. Those from the server are created on the XMPP
// thread and passed to the main thread.

struct RewardForVideoStruct {
    std::string amount;
    std::string error;
};

// A friend whom the player asks for energy.
struct EnergyRewardStruct {
    std::string id;  // a JID, or another ID if the friend has no chat account
    std::string name;
    std::string imageurl;
};

struct ShareViaRewardStruct {
    std::string error;
};
