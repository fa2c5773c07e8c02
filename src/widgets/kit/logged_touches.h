#pragma once

#include "widgets/kit/touches.h"

// As acceptTouchesOnMenu, and the log file tells under this tag whether each touch has pressed a button.
void acceptLoggedTouchesOnMenu(engine::Menu& menu, const char* logTag, PressScales scales = {});
