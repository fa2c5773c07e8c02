#pragma once

#include "play/play_layout.h"

// Positions for a game that shows its players on the scene itself, either on the road or in the corners of the board
// (see SeatHolders).

// Returns the position of a player on the road. Slot 0 belongs to the own player.
engine::Vec2 getHolderPosFor(const PlayLayout& layout, int slot);
// Returns the center of a box of this size inside the board. Kind 0 is the middle of the lower edge. Kinds 1 to 4 are
// the corners, clockwise from the lower left one. For any other kind, returns (0, 0).
engine::Vec2 getXYPlayerPos(const PlayLayout& layout, int kind, int width, int height);
// Converts a table state of the model to the number that such a scene uses, or to 0 if it has none.
int setTableState(int gameState);
