#pragma once

#include <string>
#include <vector>

#include "protocol/game/bids.h"

class YarvelGame;

// What the player asks of the table, as a record. The game calls the model's own operations.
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
    std::string targetId;  // of a player or a question
    std::string answerText;
    std::vector<YarvelCategoryBids> bids;
    bool finalBid = false;
};

// False when the table has been closed.
bool applyOutgoingNetworkEvent(YarvelGame& table, const OutgoingNetworkEvent& event);
