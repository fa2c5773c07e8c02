#pragma once

#include <cstdint>

class YarvelGame;

namespace lobby {

// Returns the local player's ticket cost. The server may have announced a lower cost for this player than for the
// others.
std::int64_t ownTicketCost(const YarvelGame& game);

}  // namespace lobby
