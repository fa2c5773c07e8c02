#pragma once

#include "widgets/kit/logged_touches.h"

// Calls acceptTouchesOnMenu, and also writes to the log whether each touch has pressed a button.
inline void acceptTouchesOnDialogMenu(engine::Menu& menu) {
    acceptTouchesOnMenu(menu);
    logButtonPresses(menu, "PopUpDialog", "SETTING VALUE ON DIALOG TOUCH BEGAN", "SETTING NULL ON TOUCH BEGAN");
}
