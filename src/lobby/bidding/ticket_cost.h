#pragma once

#include <cstdint>

class YarvelGame;

namespace lobby {

// Returns the local player's ticket cost. It may differ from the cost for the other players.
std::int64_t ownTicketCost(const YarvelGame& game);

}  // namespace lobby
