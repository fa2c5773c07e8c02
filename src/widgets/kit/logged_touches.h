#pragma once

#include "widgets/kit/touches.h"

// As acceptTouchesOnMenu, and the log file tells under this tag whether each touch has pressed a button.
void acceptLoggedTouchesOnMenu(engine::Menu& menu, const char* logTag, PressScales scales = {});

// The same in other words, for a menu that has been given to acceptTouchesOnMenu.
void logPresses(engine::Menu& menu, const char* logTag, const char* whenPressed, const char* whenMissed);
