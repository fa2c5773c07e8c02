#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "widgets/kit.h"

// Scenery and movements that no page shows at present.
namespace lobby {

// The mascot, out of sight to the left of the screen, and the frames in which it greets.
struct Mascot {
    engine::Ref<engine::Sprite> yarvelSprite;
    std::vector<engine::Ref<engine::Frame>> yarvelFrames;
};
Mascot createYarvel(engine::Node& layer);

// The frames of a road that would travel with the town.
std::vector<std::string> getParallaxRoadList();

// Collects a party's entry: the amount rises over each player, and coins fly from there to the pot. The own player's
// coins are lowered by it. Places are the layer's.
void partyBootAnimation(engine::Node& layer, std::int64_t amount, engine::Vec2 ownPlayer,
                        const std::vector<engine::Vec2>& otherPlayers, engine::Vec2 pot);

}  // namespace lobby
