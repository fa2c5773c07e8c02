#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "widgets/kit.h"

// Scenery and movements that no page shows at present.
namespace lobby {

// The mascot, out of sight to the left of the screen, and the frames in which it greets.
struct Mascot {
    engine::Ref<engine::Sprite> yarvelSprite;
    std::vector<engine::Ref<engine::Frame>> yarvelFrames;

    // It has neither an entrance nor an exit yet.
    void showTheYarvel() const {}
    void hideTheYarvel(const std::function<void()>&) const {}
};
Mascot createYarvel(engine::Node& layer);

// The frames of a road that would travel with the town.
std::vector<std::string> getParallaxRoadList();

// Collects a party's entry: the amount rises over each player, and coins fly from there to the pot. The own player's
// coins are lowered by it. Places are the layer's.
void partyBootAnimation(engine::Node& layer, std::int64_t amount, engine::Vec2 ownPlayer,
                        const std::vector<engine::Vec2>& otherPlayers, engine::Vec2 pot);

}  // namespace lobby
