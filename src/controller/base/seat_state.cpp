/*
 * Answers questions about the player's seat by combining the goal, the request and the known table
 * ids, without changing any of them. Table ids are compared as bare JIDs, so a different resource
 * does not matter.
 */
#include "controller/base/seat_state.h"

#include "controller/base/current_table.h"
#include "table/bare_jid.h"

namespace roles {

bool SeatState::RequestedSeat::isForSameTable(const RequestedSeat& otherRequest) const {
    return gameType == otherRequest.gameType && code == otherRequest.code &&
           (!code.empty() || tableId == otherRequest.tableId);
}

bool SeatState::RequestedSeat::isGrantedTournament() const { return isGranted && gameType == game_type::kTournament; }

bool SeatState::mayHaveMissedGameStart() const {
    // Includes ReturnInBackground, unlike isReturningToTable(): a player who stopped waiting may
    // still have missed the start.
    const bool isReturning = !requestedSeat && wantsToReturn();
    return seatGoal != SeatGoal::Leave && (!isSeatConfirmed || isReturning);
}

bool SeatState::hasSeatAt(const std::string& otherTableId) const {
    return hasSeat() && isSameBareJid(tableId, otherTableId);
}

bool SeatState::mayHaveSeatAt(const std::string& otherTableId) const {
    const bool isTableUnknown = hasGrantedRequest() && tableId.empty();
    return hasSeatAt(otherTableId) || (isTableUnknown && !isSameBareJid(replacedTableId, otherTableId));
}

bool SeatState::canShowTable(const std::string& otherTableId) const {
    if (hasPendingRequest() || seatGoal == SeatGoal::Leave) return false;
    if (tableId.empty() || isSameBareJid(tableId, otherTableId)) return true;
    // With a seat at B that replaced A, table C may be shown but A may not. While a granted
    // request is still set, B alone may.
    return !requestedSeat && !isSameBareJid(replacedTableId, otherTableId);
}

}  // namespace roles
