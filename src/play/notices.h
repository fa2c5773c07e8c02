#pragma once

#include <string>

// Messages from the components of the game scene to the player and to the log.

inline constexpr char kPlayLogTag[] = "YARVELQUIZ";

// Shows a banner for a few seconds. The scene removes the banner when it shows the result of the game.
void showWarning(const std::string& text);
void removeWarning();
