#pragma once

#include "widgets/kit/logged_touches.h"

inline void acceptTouchesOnStoreMenu(engine::Menu& menu, PressScales scales = {}) {
    acceptLoggedTouchesOnMenu(menu, "StorePanel", scales);
}
