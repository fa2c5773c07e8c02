/*
 * Turns a request record into one call on the table and hands back the result of that call. The
 * type decides which of the record's fields are read.
 */
#include "table/spare/outgoing_network_event.h"

#include "table/yarvel_game.h"

bool applyOutgoingNetworkEvent(YarvelGame& table, const OutgoingNetworkEvent& event) {
    using Type = OutgoingNetworkEvent::Type;
    switch (event.type) {
        case Type::PlayerInfo:
            return table.getPlayerInfo(event.targetId);
        case Type::Gift:
            return table.purchaseGiftAtIndex("", "", event.targetId, false);
        case Type::BlockChat:
            return table.blockChatForPlayerId(event.targetId);
        case Type::UnblockChat:
            return table.unblockChatForPlayerId(event.targetId);
        case Type::Theme:
            return table.purchaseThemeWithName(event.targetId, event.answerText, "");
        case Type::Answer:
            // The answer text goes first here, followed by targetId, which holds the question's
            // id.
            return table.selectAnswer(event.answerText, event.targetId);
        case Type::Bid:
            return table.sendBid(event.bids, event.finalBid);
        case Type::Leave:
            return table.leaveTable();
    }
    // Reached only if the type holds a value outside the enumerators, since each case returns.
    return false;
}
