#pragma once

#include "play/play_layout.h"

// Functions that the game does not use. The first two calculate positions for players who are shown directly on the
// scene. The game shows the players in a strip instead.

// Returns the position of a player on the road. Slot 0 belongs to the local player.
engine::Vec2 getHolderPosFor(const PlayLayout& layout, int slot);
// Returns the center of a box of this size inside the board. Kind 0 is the middle of the lower edge. Kinds 1 to 4 are
// the corners, clockwise from the lower left one. For any other kind, returns (0, 0).
engine::Vec2 getXYPlayerPos(const PlayLayout& layout, int kind, int width, int height);
// Converts the number of a table's state to another numbering, which nothing uses. Returns 0 for an unknown state.
int setTableState(int gameState);
