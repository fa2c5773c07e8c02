/*
 * Decides whether a request or a table concerns the player's seat, by comparing codes and table
 * addresses.
 */
#include "controller/base/seat.h"

#include "table/same_address.h"

namespace roles {

bool Seat::Wish::isFor(const Wish& other) const {
    // With code "A1" on both sides the tables are ignored; with "" on both they must match.
    return kind == other.kind && code == other.code && (!code.empty() || table == other.table);
}

bool Seat::isAt(const std::string& other) const { return isTaken() && sameAddress(table, other); }

bool Seat::hears(const std::string& other) const {
    if (asksForAnother() || aim == Aim::Leave) return false;
    return !wish || table.empty() || sameAddress(table, other);
}

}  // namespace roles
