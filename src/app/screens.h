#pragma once

#include "controller/screens/screen_factory.h"

// The makers of the game's real screens, for the controller.
ScreenFactory gameScreens();
