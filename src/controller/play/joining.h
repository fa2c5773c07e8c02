#pragma once

#include <string>

#include "controller/base/signal.h"
#include "controller/base/way_to_table.h"
#include "controller/role.h"

namespace roles {

class Navigation;
class Store;

// Takes the player to a table and away from it, by their WayToTable. Who gets a seat is then sent the table's
// description, which TableEvents takes. A refusal's text does not tell whether the player has a seat: after each one
// the server is asked for the active table, ever more seldom, and its answer counts. Main thread only.
class Joining : private Role {
public:
    Joining(const Basics& basics, Navigation& navigation, Store& store);

    // `type` is "public", "party", "tournament" or "relearning", and `code` names a party or a tournament. Without a
    // type it names a table.
    void joinPublicTable(const std::string& type, const std::string& code);
    // To the table of the stored link, if there is one and the lobby runs: each new lobby calls this.
    void followLink();
    void leaveForLink();  // also from another table

    // Back into a game that has gone on without the player.
    void joinActiveTable(const std::string& tableId, bool showNotice) { joinActiveTable(tableId, showNotice, 0); }

    // From the table and from the way to one. False when the player was nowhere.
    bool leave();
    // From this one, if it is the current one. Its model stays until the player is elsewhere: it may still hear a
    // result.
    void leaveTable(const std::string& tableId);

private:
    friend class Connection;
    void askForActiveTable();  // after each login
    Signal SignalNoTable;      // the server has none for the player, who is at the game selection

    friend class Invitations;
    // False when the player is on that way already, or nobody is logged in. Else the server is to be asked, and its
    // answer goes to the next two; the first is false when the player has gone on since.
    bool setOut(const WayToTable::Wish& wish);
    bool onSeatGranted(const WayToTable::Wish& asked, const std::string& tableId);
    void onSeatRefused();
    void leaveWay();

    friend class TableEvents;
    void leaveGame(const std::string& tableId, int refusals = 0);  // the request itself, for any table
    WayToTable::Wish arrive();
    WayToTable::Wish endWay();

    void OnJoinPublicTableError(const std::string& error);
    void offerEnergy();
    void joinLinkedTable();
    void say(const char* text);

    // After so many refusals about a seat in a row.
    void checkSeat(int refusals);
    // Does the same when a table that the server has promised stays silent, which counts as one more refusal.
    void awaitTable(int refusals);
    void takeActiveTable(const std::string& tableId, int step, int refusals);
    bool isShownAt(const std::string& tableId) const;
    void joinActiveTable(const std::string& tableId, bool showNotice, int refusals);

    void OnPlayerLeaveTableSuccess(const std::string& tableId) const;
    void OnPlayerLeaveTableError(const std::string& tableId) const;

    Navigation& navigation_;
    Store& store_;
};

}  // namespace roles
