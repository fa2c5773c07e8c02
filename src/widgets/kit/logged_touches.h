#pragma once

#include "widgets/kit/touches.h"

// Calls `acceptTouchesOnMenu`, and logs for each touch whether it has pressed a button. `logTag` is the tag of the log
// lines.
void acceptAndLogTouchesOnMenu(engine::Menu& menu, const char* logTag, ButtonScales scales = {});

// Logs `pressedMessage` for each touch that presses a button of the menu, and `missedMessage` for each other touch that
// reaches the menu. Call `acceptTouchesOnMenu` for this menu first.
void logButtonPresses(engine::Menu& menu, const char* logTag, const char* pressedMessage, const char* missedMessage);
