#pragma once

#include "engine/core/geometry.h"

// Positions that no page uses.
namespace lobby {

// Returns the position of a player on the road. The own player has index 0, the others follow from left to right.
engine::Vec2 getHolderPosFor(int index);
// Returns the position of a chosen category. The lowest one has number 1.
engine::Vec2 getXYPosForSelectedCategories(int number, float rowHeight);

}  // namespace lobby
