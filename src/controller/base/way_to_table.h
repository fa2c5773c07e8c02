#pragma once

#include <optional>
#include <string>
#include <vector>

namespace roles {

// The seat that the player has asked for, from the request until its table describes itself. It also ends when the
// server refuses, the player goes back, or the login ends; what was meant for that table ends with it.
struct WayToTable {
    bool leadsWhere(const WayToTable& other) const { return kind == other.kind && code == other.code; }

    std::string kind;  // of the game, see game_type; "" when only the table is known
    std::string code;  // of a party or a tournament, or a table's id; "" for any table, or a new one

    std::string seatAt;      // the table at which the server holds the seat: whoever goes back must return it
    bool isReturn = false;   // into a game that has gone on without the player
    bool keepsLink = false;  // the stored link may lead here, and is to outlive a cut line and the program

    std::optional<bool> plays;          // chosen beforehand by who comes late: to play, or to watch
    std::vector<std::string> invitees;  // friends to be asked to that table
};

}  // namespace roles
