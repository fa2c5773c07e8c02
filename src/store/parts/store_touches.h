#pragma once

#include "widgets/kit/logged_touches.h"

inline void acceptTouchesOnStoreMenu(engine::Menu& menu, ButtonScales scales = {}) {
    acceptAndLogTouchesOnMenu(menu, "StorePanel", scales);
}
