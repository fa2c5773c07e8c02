#pragma once

#include <optional>
#include <string>
#include <vector>

namespace roles {

// Where the player wants to sit, and where the server has last said that they do. It alone gives and takes seats, and
// has one for each player. Joining writes this, and asks the server until the two agree; everybody else reads it. The
// table that the screen shows is CurrentTable's model, which may outlast the seat: who has left still reads the result.
struct Seat {
    // What the player means to do with the seat that they have, if they get no other.
    enum class Aim {
        Stay,   // or stay away, without one
        Enter,  // the server has named it, and its table has yet to describe itself
        Leave,
    };

    struct Wish {
        std::string kind;   // of game, see game_type; "" when only the table is known
        std::string code;   // of a party or a tournament, or a table's id; "" for any table, or a new one
        std::string table;  // that an invitation leads to, or ""
        std::string inviter;
        std::optional<bool> plays;          // chosen beforehand by who comes late: to play, or to watch
        std::vector<std::string> invitees;  // friends to be asked to that table

        // An invitation to a party and the link to it are one wish.
        bool isFor(const Wish& other) const;
    };

    Aim aim = Aim::Stay;
    std::optional<Wish> wish;  // until its table is there
    std::string table;         // whose seat the server last gave them, or ""
    bool isCertain = true;     // nothing has happened since that may have changed it
    bool isToBeShown = false;  // anew: the line was cut, or the next game is to begin

    bool asksForAnother() const { return wish && aim != Aim::Enter; }
    bool isOnWay() const { return wish || aim == Aim::Enter || isToBeShown; }
    bool isReturning() const { return isOnWay() && !wish; }
    bool isTaken() const { return aim != Aim::Leave && !table.empty(); }  // by who means to keep it
    bool isAt(const std::string& other) const;
    // Whether a table that is not on the screen may come there: not while the player leaves, or waits for another one.
    bool hears(const std::string& other) const;
};

}  // namespace roles
