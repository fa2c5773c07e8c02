#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "protocol/social/players.h"

// The bidding on categories before a game. Plain records: read on the XMPP thread, then owned by whoever gets them on
// the main thread.

// A category on offer.
struct YarvelCategoryInfo {
    std::string name;
    std::string url;                // its picture
    std::string previousBidAmount;  // what the player has already bid on it
};

struct YarvelBiddingCategory {
    std::string sender;  // the table's id
    std::vector<YarvelCategoryInfo> categories;
    std::int64_t bidValue = 0;
    double timeout = 0;  // milliseconds to bid in
    int listLength = 0;
};

// A player at the table has bid.
struct YarvelBidReceived {
    std::string sender;  // the table's id
    TablePlayer player;
};

// What is bid on a category: by the player, or in the end by all.
struct YarvelCategoryBids {
    std::string category;
    std::string amount;
};

// The categories that the table will play.
struct YarvelFinalCategories {
    std::string sender;  // the table's id
    std::vector<YarvelCategoryBids> categories;
    std::int64_t totalValue = 0;  // the pot
    int listLength = 0;
    std::string money;  // what the player has left
    double timeout = 0;
};

// What became of the player's bids.
struct YarvelSendBidsInfoStruct {
    std::string error;
};
