#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "protocol/social/players.h"
#include "talk/clock.h"

// Records about the bidding on categories at the start of a game. Those from the server are created on the XMPP thread
// and passed to the main thread.

// A category on which the players can bid.
struct YarvelCategoryInfo {
    std::string name;
    std::string url;                // URL of the picture
    std::string previousBidAmount;  // amount that the player has already bid
};

struct YarvelBiddingCategory {
    std::string sender;  // the table's ID; empty in YarvelTableInfoStruct
    std::vector<YarvelCategoryInfo> categories;
    std::int64_t bidValue = 0;
    double timeout = 0;  // time left for bidding in milliseconds
    int categoryCount = 0;
    std::uint64_t arrivalTimeMs = talk_base::Time();
};

// Reports that a player at the table has bid.
struct YarvelBidReceived {
    std::string sender;  // the table's ID
    TablePlayer player;
};

// The amount that is bid on a category, either by one player or by all players together.
struct YarvelCategoryBids {
    std::string category;
    std::string amount;
};

// The categories from which the questions of the game will be taken.
struct YarvelFinalCategories {
    std::string sender;  // the table's ID
    std::vector<YarvelCategoryBids> categories;
    std::int64_t totalBidAmount = 0;  // the pot
    int categoryCount = 0;
    std::string money;  // the player's remaining money
    double timeout = 0;
};

// The table's reply to the player's bids.
struct YarvelSendBidsInfoStruct {
    std::string error;
};
