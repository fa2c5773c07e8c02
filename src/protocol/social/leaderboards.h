#pragma once

#include <string>
#include <vector>

// The leaderboards and their rows. Plain records: read on the XMPP thread, then owned by whoever gets them on the main
// thread.

struct YarvelLeaderInfoStruct {
    std::string rank;  // only of those around the player
    std::string user;
    std::string name;
    std::string gender;
    std::string hash;
    std::string money;
    std::string level;
    std::string image;
    std::string trophy;
};

struct YarvelLeaderBoardInfo {
    std::vector<YarvelLeaderInfoStruct> leaders;  // among the player's friends
    std::vector<YarvelLeaderInfoStruct> top;      // of all
    std::vector<YarvelLeaderInfoStruct> around;   // the player, in the list of all
    std::string error;
};
