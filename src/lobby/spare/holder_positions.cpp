/*
 * Calculates positions for players and for stacked category rows from the width of the screen.
 */
#include "lobby/spare/holder_positions.h"

#include <cmath>

#include "engine/scene/director.h"
#include "lobby/layout.h"

namespace lobby {

engine::Vec2 getHolderPosFor(int index) {
    constexpr float allPlayerProfileYOffset = 75;
    constexpr float kShares[] = {0.1f, 0.3f, 0.7f};
    const float width = engine::visibleSize().width;
    if (index == 0) return {width / 2, roadLayerHeight};
    // Any index other than 0 to 3 gets the share 0.9. On a width of 1000, index 2 is at 300 and
    // index 4 at 900.
    return {width * (index >= 1 && index <= 3 ? kShares[index - 1] : 0.9f), allPlayerProfileYOffset};
}

engine::Vec2 getXYPosForSelectedCategories(int number, float rowHeight) {
    constexpr float offsetFromBottomForSelectedCategories = 20;
    const auto rowsBelow = static_cast<float>(number - 1);
    const float step = rowHeight + offsetFromBottomForSelectedCategories / 2;
    // A row height of 40 gives a step of 50, so numbers 1 and 2 are at the heights 40 and 90.
    return {std::trunc(engine::visibleSize().width / 2),
            std::trunc(offsetFromBottomForSelectedCategories + rowHeight / 2 + rowsBelow * step)};
}

}  // namespace lobby
