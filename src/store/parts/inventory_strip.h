#pragma once

#include <vector>

#include "engine/widgets/scroll_area.h"

// Shows the items that the player owns as tiles, side by side in the header of a store. Its anchor is its center.
class InventoryStrip : public engine::ScrollContainer {
public:
    explicit InventoryStrip(float width);

    // All tiles must have the same size. Up to three tiles fit into the strip. If there are more, the strip can be
    // scrolled.
    void setTiles(const std::vector<engine::Ref<engine::Node>>& tiles);
};
