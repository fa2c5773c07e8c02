#pragma once

#include "widgets/kit/touches.h"

// As acceptTouchesOnMenu, and the log file tells whether each touch has pressed a button.
void acceptTouchesOnStoreMenu(engine::Menu& menu, PressScales scales = {});
