#pragma once

#include "widgets/kit/logged_touches.h"

// How the stores' menus hear touches.
inline void acceptTouchesOnStoreMenu(engine::Menu& menu, PressScales scales = {}) {
    acceptLoggedTouchesOnMenu(menu, "StorePanel", scales);
}
