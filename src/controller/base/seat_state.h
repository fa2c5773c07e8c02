#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace roles {

// The seat that the player has at a table, and the seat that they have requested. Only the server assigns seats, and
// each player has at most one. SeatManager changes this state, and sends requests until the server has confirmed what
// the player wants. All other roles only read it.
//
// The table on the screen may be a different one: after leaving a table, the player can still read its result.
// CurrentTable has the model of the table on the screen.
struct SeatState {
    // What the player wants to do with the current seat.
    enum class SeatGoal {
        Stay,                // neither return to the seat nor leave it
        Return,              // wait until the screen shows the seat's table, or the lobby if the player has no seat
        ReturnInBackground,  // like Return, but without its notice, because the player has waited too long
        Leave,               // until the table confirms it, or the player gets another seat
    };

    // The player's request for another seat.
    struct RequestedSeat {
        std::string gameType;  // see game_type; may be "" for an invitation
        std::string code;      // code of a party or tournament, or id of a table; "" for any table or for a new party
        std::string tableId;   // the table that has sent the invitation; "" without an invitation
        std::string inviter;
        std::vector<std::string> invitees;  // friends to invite to the new table
        std::optional<bool> wantsToPlay;    // whether to play or to watch a running game, if already chosen
        // Called if the request is dropped because of a running game, or after a lost connection has interrupted it.
        std::function<void()> onDropped;
        bool isGranted = false;  // true after the server has given the player this seat

        // Returns whether both requests are for the same table, or for any table of the same type.
        bool isForSameTable(const RequestedSeat& otherRequest) const;
        bool isGrantedTournament() const;
    };

    SeatGoal seatGoal = SeatGoal::Stay;
    // The seat that the player has requested. Reset once the screen shows its table, or if the request fails or is
    // cancelled.
    std::optional<RequestedSeat> requestedSeat;
    std::string tableId;  // the table of the player's seat, as far as known; "" without a seat
    // The table that the player left by taking the current seat, or "". Its last messages may still be on their way.
    // Reset when a game begins at the table of the current seat. Also reset when the connection is lost, because the
    // server may move the player back before the next login.
    std::string replacedTableId;
    // True if the server has confirmed `tableId`, and nothing has happened since that may have changed the seat. Also
    // true if the player has waited too long for the confirmation. While this is false, the amount of energy is
    // uncertain, too: taking a seat can cost energy, and giving it back can return the energy.
    bool isSeatConfirmed = false;

    // Returns whether the player has a seat in a tournament that has not described itself yet. It may do so only when
    // it begins, so this state can last for a long time, and it also outlasts a lost connection.
    bool isWaitingForTournament() const { return requestedSeat && requestedSeat->isGrantedTournament(); }
    bool hasPendingRequest() const { return requestedSeat && !requestedSeat->isGranted; }
    bool hasGrantedRequest() const { return requestedSeat && requestedSeat->isGranted; }
    bool isJoiningOrReturningToTable() const { return requestedSeat || seatGoal == SeatGoal::Return; }
    bool isReturningToTable() const { return !requestedSeat && seatGoal == SeatGoal::Return; }
    bool wantsToReturn() const { return seatGoal == SeatGoal::Return || seatGoal == SeatGoal::ReturnInBackground; }
    // Returns whether the player's table may have begun a game that the screen has not shown, for example because the
    // connection was lost. The player may then have coins at stake, so they must confirm that they want to leave.
    // Returns false if they are already leaving the seat.
    bool mayHaveMissedGameStart() const;
    // Returns false while the player is leaving the seat.
    bool hasSeat() const { return seatGoal != SeatGoal::Leave && !tableId.empty(); }
    bool hasSeatAt(const std::string& otherTableId) const;
    // Like hasSeatAt(), but if the server has granted a seat without naming its table, returns true for every table
    // except the one that the player left for this seat.
    bool mayHaveSeatAt(const std::string& otherTableId) const;
    // Returns whether the screen may switch to this table. Returns false for every table while the player is leaving a
    // seat, or waits until the server grants a requested seat. After the seat is granted, returns true only for its
    // table, if the server has named that table. Also returns false for `replacedTableId` while the player has a seat
    // at another table.
    bool canShowTable(const std::string& otherTableId) const;
};

}  // namespace roles
