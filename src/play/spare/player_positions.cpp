/*
 * Calculates places for players around the board and translates state numbers, without keeping any
 * state.
 */
#include "play/spare/player_positions.h"

#include <cmath>
#include <utility>

using engine::Vec2;

Vec2 getHolderPosFor(const PlayLayout& layout, int slot) {
    constexpr float kPlayerProfileYOffset = 75;
    if (slot == 0) return layout.ownPlayerPosition();
    // On a width of 1000, slots 1 to 3 are at x = 100, 300 and 700, and any other slot is at 900.
    const float share = slot == 1 ? 0.1f : slot == 2 ? 0.3f : slot == 3 ? 0.7f : 0.9f;
    return {share * layout.visibleSize.width, kPlayerProfileYOffset};
}

Vec2 getXYPlayerPos(const PlayLayout& layout, int kind, int width, int height) {
    constexpr Vec2 kDirections[] = {{0, -1}, {-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
    if (kind < 0 || kind > 4) return {};
    // Half the size is subtracted, so that the rectangle ends at the board's edge. The integer
    // division turns a width of 75 into 37.
    const Vec2 reach{layout.boardWidth / 2 - static_cast<float>(width / 2),
                     PlayLayout::boardHeight / 2 - static_cast<float>(height / 2)};
    const Vec2 place = layout.boardCenter() + reach * kDirections[kind];
    return {std::trunc(place.x), std::trunc(place.y)};
}

int setTableState(int gameState) {
    constexpr std::pair<int, int> kNumbers[] = {{1, 3}, {2, 4}, {3, 5}, {10, 6}, {11, 7}, {13, 13}, {16, 11}, {17, 14}};
    for (const auto& [ofModel, ofScene] : kNumbers) {
        if (ofModel == gameState) return ofScene;
    }
    // Numbers that are not in the table give 0.
    return 0;
}
