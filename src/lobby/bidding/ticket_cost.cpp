#include "lobby/bidding/ticket_cost.h"

#include <algorithm>

#include "controller/base/own_player.h"
#include "lobby/lobby_kit.h"

namespace lobby {

std::optional<std::int64_t> ownTicketCostIn(const YarvelGameInfo& info) {
    for (const YarvelBootToPlayerStruct& entry : info.players) {
        if (!controller().me().isMe(entry.playerId)) continue;
        return std::max<std::int64_t>(quobi::readLongNumber(entry.ticketCost), 0);
    }
    return std::nullopt;
}

}  // namespace lobby
