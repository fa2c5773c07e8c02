#pragma once

#include <cstdint>
#include <optional>

struct YarvelGameInfo;

namespace lobby {

// What the announced game costs the own player; nothing when the announcement does not name that player.
std::optional<std::int64_t> ownTicketCostIn(const YarvelGameInfo& info);

}  // namespace lobby
