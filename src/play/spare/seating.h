#pragma once

#include "play/play_layout.h"

// For a game whose players stand on the scene itself, on the road or at the board's corners (see SeatHolders).

// Slot 0 is the own player's.
engine::Vec2 getHolderPosFor(const PlayLayout& layout, int slot);
// The middle of a box inside the board: kind 0 at the middle of its foot, 1 to 4 in its corners, clockwise from the
// lower left. Any other kind gives (0, 0).
engine::Vec2 getXYPlayerPos(const PlayLayout& layout, int kind, int width, int height);
// The number by which such a scene knows the table's state.
int setTableState(int gameState);
