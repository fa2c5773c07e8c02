#include "controller/role.h"

#include "controller/base/current_table.h"

namespace roles {

YarvelGame* Role::model() const { return table_.currentGame_.get(); }
const Seat& Role::seat() const { return table_.seat(); }

}  // namespace roles
