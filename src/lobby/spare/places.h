#pragma once

#include "engine/core/geometry.h"

// Rules of placing that no page uses at present.
namespace lobby {

// On the road: 0 is the own player's place, then the others from the left.
engine::Vec2 getHolderPosFor(int index);
// Of the chosen category with this number, counted from 1 at the bottom.
engine::Vec2 getXYPosForSelectedCategories(int number, float rowHeight);

}  // namespace lobby
