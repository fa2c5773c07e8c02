/*
 * Gives roles access to the current table's model and seat state.
 */
#include "controller/role.h"

#include "controller/base/current_table.h"

namespace roles {

YarvelGame* Role::model() const { return table_.currentGame_.get(); }
const SeatState& Role::seatState() const { return table_.seatState(); }

}  // namespace roles
