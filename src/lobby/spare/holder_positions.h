#pragma once

#include "engine/core/geometry.h"

// Functions that calculate positions in the lobby. The game does not use them.
namespace lobby {

// Returns the position of a player on the road. The local player has index 0, the others follow from left to right.
engine::Vec2 getHolderPosFor(int index);
// Returns the position of a chosen category on the screen. The lowest category has the number 1.
engine::Vec2 getXYPosForSelectedCategories(int number, float rowHeight);

}  // namespace lobby
