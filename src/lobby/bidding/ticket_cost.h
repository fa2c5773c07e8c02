#pragma once

#include <cstdint>

class YarvelGame;

namespace lobby {

// What the game costs the own player: less than the others, perhaps, if the announcement said so.
std::int64_t ownTicketCost(const YarvelGame& game);

}  // namespace lobby
