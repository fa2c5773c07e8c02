#pragma once

#include <string>
#include <vector>

// Records with the leaderboards. Those from the server are created on the XMPP thread and passed to the main thread.

struct YarvelLeaderInfoStruct {
    std::string rank;  // only set in playersNearOwnRank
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
    // The leaderboard of the player's friends.
    std::vector<YarvelLeaderInfoStruct> friends;
    // The next two lists belong to the leaderboard of all players.
    std::vector<YarvelLeaderInfoStruct> topPlayers;
    std::vector<YarvelLeaderInfoStruct> playersNearOwnRank;
    std::string error;
};
