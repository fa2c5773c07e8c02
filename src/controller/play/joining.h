#pragma once

#include <string>

#include "controller/base/signal.h"
#include "controller/role.h"

namespace roles {

class Navigation;
class Store;

// Asks for a seat, for the old seat back, and to leave. Who gets a seat is then sent the table's description, which
// TableEvents takes. Main thread only.
class Joining : private Role {
public:
    Joining(const Basics& basics, Navigation& navigation, Store& store)
        : Role(basics), navigation_(navigation), store_(store) {}

    // `type` is "public", "party", "tournament" or "relearning", and `code` names a party or a tournament. Without a
    // type it names a table.
    void joinPublicTable(const std::string& type, const std::string& code);

    // Back into a game that has gone on without the player.
    void joinActiveTable(const std::string& tableId, bool showNotice);
    // From then until the lobby starts a game of its own.
    bool joiningActiveTable() const { return joiningActiveTable_; }
    void clearJoiningActiveTable() { joiningActiveTable_ = false; }

    void leaveTable(const std::string& tableId);  // the current one, through its model
    void leaveGame(const std::string& tableId);   // the request itself, for any table

private:
    friend class TableEvents;
    Signal SignalJoinRefused;  // no table will come of what joinPublicTable has asked for

    void OnJoinPublicTableError(const std::string& error);
    void offerEnergy();
    void OnJoinActiveTableError();
    void OnPlayerLeaveTableSuccess(const std::string& tableId);
    void OnPlayerLeaveTableError(const std::string& tableId) const;

    Navigation& navigation_;
    Store& store_;
    bool joiningActiveTable_ = false;
};

}  // namespace roles
