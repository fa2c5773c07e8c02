#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace roles {

// Where the player wants to sit, and where the server has last said that they do. It alone gives and takes seats, and
// has one for each player. Joining writes this, and asks the server until the two agree; everybody else reads it. The
// table that the screen shows is CurrentTable's model, which may outlast the seat: who has left still reads the result.
struct Seat {
    // What is to become of the seat that they have.
    enum class Aim {
        Stay,    // they sit there before its table, or have none
        Return,  // they wait to be taken there or, without a seat, home
        Retry,   // that takes too long: they may do something else, while the game goes on asking
        Leave,
    };

    // For another one.
    struct Wish {
        std::string kind;   // of game, see game_type; "" when only the table is known
        std::string code;   // of a party or a tournament, or a table's id; "" for any table, or a new one
        std::string table;  // that an invitation leads to, or ""
        std::string inviter;
        std::vector<std::string> invitees;  // friends to be asked to that table
        std::optional<bool> plays;          // a latecomer's choice, made beforehand: to play, or to watch
        std::function<void()> onOvertaken;  // by a running game, of which the player learns only now
        bool isGranted = false;             // they have that seat, and its table has yet to describe itself

        // An invitation to a party and the link to it are one wish.
        bool isFor(const Wish& other) const;
    };

    Aim aim = Aim::Stay;
    std::optional<Wish> wish;         // until its table is there
    std::optional<Wish> interrupted;  // by a cut line, until the server has said where they sit
    std::string table;                // whose seat the server last gave them, or ""
    // The server has said so, and nothing has happened since that may have changed it. Until then its last figure of
    // energy does not count either: a seat takes some or gives it back.
    bool isCertain = false;

    bool asksForAnother() const { return wish && !wish->isGranted; }
    bool isOnWay() const { return wish || aim == Aim::Return; }
    bool isReturning() const { return !wish && aim == Aim::Return; }
    bool isToBeShown() const { return aim == Aim::Return || aim == Aim::Retry; }
    bool isTaken() const { return aim != Aim::Leave && !table.empty(); }  // and the player means to keep it
    bool isAt(const std::string& other) const;
    // Whether a table that is not on the screen may come there: not while the player leaves, or waits for another one.
    bool hears(const std::string& other) const;
};

}  // namespace roles
