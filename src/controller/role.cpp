#include "controller/role.h"

namespace roles {

Role::Role(const Basics& basics)
    : screen_(basics.screen),
      table_(basics.table),
      me_(basics.me),
      config_(basics.config),
      banners_(basics.banners),
      dialogs_(basics.dialogs),
      panels_(basics.panels) {}

}  // namespace roles
