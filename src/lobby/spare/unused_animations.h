#pragma once

#include <functional>
#include <string>
#include <vector>

#include "widgets/kit.h"

class YarvelPageView;

// Scenery and animations that no page uses.
namespace lobby {

class PartyRoom;

// The mascot, placed outside the left edge of the screen, and the frames of its greeting.
struct Mascot {
    engine::Ref<engine::Sprite> yarvelSprite;
    std::vector<engine::Ref<engine::SheetFrame>> yarvelFrames;

    // These functions do nothing, because the mascot has no animations for appearing and disappearing.
    void showTheYarvel() const {}
    void hideTheYarvel(const std::function<void()>&) const {}
};
Mascot createYarvel(engine::Node& layer);

// Returns the names of the pictures for a road that scrolls with the background.
std::vector<std::string> getParallaxRoadList();

// Shows how the players pay for a party. Hides the party room, shows the amount above each visible player, and lets
// coins fly from there to `pot`, a position on the layer. The local player's displayed coins are reduced by the amount.
void partyBootAnimation(engine::Node& layer, PartyRoom& room, const YarvelPageView& players, engine::Vec2 pot);

}  // namespace lobby
