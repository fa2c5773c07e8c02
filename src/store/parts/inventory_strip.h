#pragma once

#include <vector>

#include "engine/widgets/scroll_area.h"

// The tiles of what the player owns, side by side in the header of a store. Placed by its middle.
class InventoryStrip : public engine::ScrollStrip {
public:
    explicit InventoryStrip(float width);

    // All of one size. Three share the width; more than that scroll.
    void setTiles(const std::vector<engine::Ref<engine::Node>>& tiles);
};
