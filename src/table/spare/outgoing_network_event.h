#pragma once

#include <string>
#include <vector>

#include "protocol/game/bids.h"

class YarvelGame;

// A request of the player to the table. The game does not use this struct, but calls the functions of YarvelGame
// directly.
struct OutgoingNetworkEvent {
    enum class Type {
        PlayerInfo = 2,
        Gift = 3,
        BlockChat = 4,
        UnblockChat = 5,
        Theme = 6,
        Answer = 7,
        Bid = 8,
        Leave = 9,
    };

    Type type;
    std::string targetId;  // the id of a player or question, or the name of a theme
    std::string answerText;
    std::vector<YarvelCategoryBids> bids;
    bool finalBid = false;
};

// Calls the function of `table` for this request. Returns false if the table has been closed.
bool applyOutgoingNetworkEvent(YarvelGame& table, const OutgoingNetworkEvent& event);
