#pragma once

#include "widgets/kit/touches.h"

// Calls `acceptTouchesOnMenu`, and logs for each touch whether it has pressed a button. `logTag` is the tag of the log
// lines.
void acceptLoggedTouchesOnMenu(engine::Menu& menu, const char* logTag, PressScales scales = {});

// Logs `pressedMessage` for each touch that presses a button of the menu, and `missedMessage` for all other touches.
// Call `acceptTouchesOnMenu` for this menu first.
void logPresses(engine::Menu& menu, const char* logTag, const char* whenPressed, const char* whenMissed);
