/*
 * Picks the ticket cost for the local player: the game's general cost, replaced by the player's
 * own entry if there is one, and at least 0.
 */
#include "lobby/bidding/ticket_cost.h"

#include <algorithm>

#include "controller/base/own_player.h"
#include "lobby/lobby_kit.h"

namespace lobby {

std::int64_t ownTicketCost(const YarvelGame& game) {
    std::int64_t cost = game.getTicketCost();
    for (const YarvelBootToPlayerStruct& entry : game.getGameInfo()->players) {
        if (controller().me().isMe(entry.playerId)) cost = quobi::readInt64(entry.ticketCost);
    }
    return std::max<std::int64_t>(cost, 0);
}

}  // namespace lobby
