#pragma once

#include <memory>
#include <string>

#include "controller/role.h"

namespace roles {

class Navigation;
class Store;
struct WayToTable;

// Asks for a seat, for the old seat back, and to leave. Who gets a seat is then sent the table's description, which
// TableEvents takes. Main thread only.
class Joining : private Role {
public:
    Joining(const Basics& basics, Navigation& navigation, Store& store);

    // `type` is "public", "party", "tournament" or "relearning", and `code` names a party or a tournament. Without a
    // type it names a table.
    void joinPublicTable(const std::string& type, const std::string& code);

    // To the table of the stored link, if there is one and the lobby runs: each new lobby calls this.
    void followLink();
    // Gives the present seat up for that table.
    void leaveForLink();

    // Back into a game that has gone on without the player.
    void joinActiveTable(const std::string& tableId, bool showNotice);

    // The player goes back before the table is there. False when they were not on the way to one.
    bool giveUpWay();

    void leaveTable(const std::string& tableId);  // the current one, through its model
    void leaveGame(const std::string& tableId);   // the request itself, for any table

private:
    bool setOut(WayToTable way);  // false when the player is on that way already, or nobody is logged in
    void OnJoinPublicTableError(const std::string& error);
    void offerEnergy();
    void OnJoinActiveTableError();
    void OnPlayerLeaveTableSuccess(const std::string& tableId) const;
    void OnPlayerLeaveTableError(const std::string& tableId) const;

    Navigation& navigation_;
    Store& store_;
};

}  // namespace roles
