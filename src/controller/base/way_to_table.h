#pragma once

#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "controller/base/notice.h"

namespace roles {

// The player's way to a table, and the tables that they have left. The server alone gives and takes seats: here stands
// what the player wants, and what the server has said to it. The table that the player is at is CurrentTable's.
class WayToTable {
public:
    enum class State {
        None,       // the player is at the current table, or at none
        Asked,      // for a seat
        Granted,    // the seat; its table has yet to describe itself
        Returning,  // to the seat that the server still has for the player, if any: the line was cut
    };
    struct Wish {
        std::string kind;           // of the game, see game_type; "" when only the table is known
        std::string code;           // of a party or a tournament, or a table's id; "" for any table, or a new one
        std::optional<bool> plays;  // chosen beforehand by who comes late: to play, or to watch
        std::vector<std::string> invitees;  // friends to be asked to that table
        int request = 0;                    // the step in which it was asked for: the same seat may be asked for again
        std::string insteadOf;              // the table whose seat it is to replace, or ""
    };

    State state() const;
    explicit operator bool() const { return state() != State::None; }
    Wish* wish() { return wish_ ? &*wish_ : nullptr; }  // null unless a seat has been asked for
    const Wish* wish() const { return wish_ ? &*wish_ : nullptr; }
    bool leadsTo(const Wish& other) const;
    const std::string& seat() const { return seat_; }  // the id of its table, as soon as the server has named it
    bool hasLeft(const std::string& table) const { return left_.contains(bareId(table)); }
    // Whether it has no word for the player, who has left it or asked for another seat in place of the one there.
    bool isBehind(const std::string& table) const;
    // Whether this seat was given up, and the answer to the request for it is still due.
    bool hasGivenUp(const Wish& seat) const { return givenUp_ && isSame(*givenUp_, seat); }

    // What happens. Each begins a new step of the way: an answer to what was asked in an earlier one comes too late.
    void asked(Wish wish);                     // in place of the wish before
    bool answered(const Wish& asked);          // no new step; false when the player does not wait for it any more
    void granted(const std::string& table);    // no new step
    void refused();                            // who was returning still is
    void returning(const std::string& table);  // "" until the server has named it
    Wish ended();                              // the table is there, or has closed; the player or the line has gone
    void replaced(const std::string& table);   // by the seat that has been asked for; no new step
    void left(const std::string& table);       // what it says is not for the player, until the server
    void released(const std::string& table);   // has confirmed that,
    // or has named the player's seat, or none (""). A request that is given up unanswered may still bring a seat, whose
    // table is left under the name "" until then. Who asks for the same seat again takes up its answer; who asks for
    // another one wants whichever comes.
    void seated(const std::string& table);
    void givenUp(Wish unanswered);
    void accountChanged() { left_.clear(); }  // after the logout
    int step() const { return step_; }
    void shows(Notice notice) { notice_ = std::move(notice); }  // until the next step

private:
    static std::string bareId(const std::string& table);
    static bool isSame(const Wish& one, const Wish& other) { return one.kind == other.kind && one.code == other.code; }

    std::optional<Wish> wish_;
    std::optional<Wish> givenUp_;  // in this login
    bool isReturning_ = false;
    std::string seat_;
    std::set<std::string> left_;
    int step_ = 0;
    Notice notice_;
};

}  // namespace roles
