#pragma once

#include <functional>
#include <string>
#include <vector>

#include "widgets/kit.h"

class YarvelPageView;

// Scenery and movements that no page shows at present.
namespace lobby {

class PartyRoom;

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

// Collects the entry of the joined party: its room goes, the amount rises over each player in view, and coins fly from
// there to the pot, which is a place on the layer. The own player's coins are lowered by it.
void partyBootAnimation(engine::Node& layer, PartyRoom& room, const YarvelPageView& players, engine::Vec2 pot);

}  // namespace lobby
