#pragma once

#include <string>

// How the parts of the game scene speak to the player outside their own nodes, and to the log.

inline constexpr char kPlayLogTag[] = "YARVELQUIZ";

// In a banner, for a few seconds of the game. The result ends it.
void warnPlayer(const std::string& text);
void endWarning();
