#pragma once

#include "widgets/kit/logged_touches.h"

// Calls acceptAndLogTouchesOnMenu() for a menu in one of the stores.
inline void acceptTouchesOnStoreMenu(engine::Menu& menu, ButtonScales scales = {}) {
    acceptAndLogTouchesOnMenu(menu, "StorePanel", scales);
}
