#pragma once

#include "controller/screens/screen_factory.h"

// Returns the functions with which the controller creates the screens of the game.
ScreenFactory makeScreenFactory();
