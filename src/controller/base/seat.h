#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace roles {

// The seat that the player has requested, and the seat that the server has confirmed. Only the server gives and takes
// seats, and each player has at most one. SeatManager changes this state and sends requests until the server has
// confirmed what the player wants. All other roles only read it.
//
// CurrentTable has the model of the table on the screen. The model may outlast the seat, because a player who has left
// the table can still read the result.
struct Seat {
    // What the player wants to do with the current seat.
    enum class Aim {
        Stay,    // keep the seat whose table is on the screen, or stay without a seat
        Return,  // wait until the screen shows the seat's table, or the lobby without a seat
        Retry,   // like Return, but the player has waited too long and may do something else
        Leave,
    };

    // The player's request for another seat.
    struct Wish {
        std::string kind;   // see game_type; "" if only the table is known
        std::string code;   // code of a party or tournament, or a table's id; "" for any table or a new one
        std::string table;  // only set for an invitation
        std::string inviter;
        std::vector<std::string> invitees;  // friends to invite to the new table
        std::optional<bool> plays;          // whether to play or to watch a running game, if already chosen
        std::function<void()> onOvertaken;  // called if a running game or a lost connection ends the request
        bool isGranted = false;             // the player has the seat, but its table has not described itself yet

        // Returns whether both requests lead to the same seat. An invitation to a party and a link to that party do.
        bool isFor(const Wish& other) const;
    };

    Aim aim = Aim::Stay;
    std::optional<Wish> wish;         // removed when its table has described itself
    std::optional<Wish> interrupted;  // the request that a lost connection has interrupted
    std::string table;                // table of the last seat that the server has given, or ""
    // The server has confirmed `tableId`, and nothing has happened since that may have changed the seat. Otherwise the
    // last known amount of energy is uncertain, too, because a seat costs energy and giving it back returns the energy.
    bool isCertain = false;

    bool asksForAnother() const { return wish && !wish->isGranted; }
    bool isOnWay() const { return wish || aim == Aim::Return; }
    bool isReturning() const { return !wish && aim == Aim::Return; }
    bool isToBeShown() const { return aim == Aim::Return || aim == Aim::Retry; }
    bool isTaken() const { return aim != Aim::Leave && !table.empty(); }  // false if the player wants to leave it
    bool isAt(const std::string& other) const;
    // Returns whether a table that is not on the screen may appear there. Returns false while the player is leaving a
    // seat or waits for another table.
    bool hears(const std::string& other) const;
};

}  // namespace roles
