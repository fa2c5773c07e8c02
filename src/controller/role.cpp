#include "controller/role.h"

#include "controller/base/current_table.h"

namespace roles {

Role::Role(const Basics& basics)
    : screen_(basics.screen),
      table_(basics.table),
      me_(basics.me),
      config_(basics.config),
      banners_(basics.banners),
      dialogs_(basics.dialogs),
      panels_(basics.panels),
      news_(basics.news) {}

YarvelGame* Role::model() const { return table_.currentGame_.get(); }
Seat& Role::seat() const { return table_.seat_; }

}  // namespace roles
