#include "store/parts/inventory_strip.h"

#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr std::size_t kTilesInView = 3;
constexpr std::size_t kMostTilesWithoutBounce = 4;
// The gap is so small that a part of the fourth tile is visible. Only this shows the player that the strip can be
// scrolled.
constexpr float kCrowdedGap = 16;

}  // namespace

InventoryStrip::InventoryStrip(float width)
    : ScrollContainer({width, makeSprite("yq_ui_shop_ui_enventory.png")->height()}, {}) {
    setAnchor({0.5f, 0.5f});
}

void InventoryStrip::setTiles(const std::vector<Ref<Node>>& tiles) {
    removeAllChildren();
    const float tileWidth = tiles.empty() ? 0 : tiles.front()->bounds().width;
    const float evenGap = (width() - kTilesInView * tileWidth) / (kTilesInView + 1);
    const float gap = tiles.size() > kTilesInView ? kCrowdedGap : evenGap;
    float left = gap;
    for (const Ref<Node>& tile : tiles) {
        putLeftAligned(*this, tile, {left, height() / 2});
        left += tileWidth + gap;
    }
    setInnerSize({left, height()});
    setBounces(tiles.size() > kMostTilesWithoutBounce);
}
