#pragma once

#include <string>

#include "engine/pictures/sprite.h"
#include "engine/scene/clipping_node.h"
#include "widgets/pictures/picture_loads.h"

// A player's portrait: the radius of its hole, and the square into which its picture is fitted.
inline constexpr float kPortraitRadius = 60;
inline constexpr float kPortraitBox = 125;

// A picture behind a round hole; each new one replaces the last. It has no size: its position is its middle.
//
//     auto face = putInMiddle(*ring, create<RoundPicture>(kPortraitRadius, kPortraitBox));
//     face->showPlayer(playerId);  // what is known at once
//     face->load(address);         // and the better one when it comes
class RoundPicture : public engine::ClippingNode {
public:
    // ShrinkOnly: a picture with a side shorter than the box keeps its size.
    enum class Fit { Always, ShrinkOnly };

    // Pictures are fitted into a square whose side is `box`.
    RoundPicture(float radius, float box, Fit fit = Fit::Always);

    // Null empties it.
    void show(engine::Ref<engine::Sprite> picture);
    void showPlayer(const std::string& playerId);
    // The present picture stays until it has come. Asking again, and the node's end, cancel it.
    void load(const std::string& address, int lifetime = lifetimes::kDefault);
    // The same for a player's picture, with a breadcrumb for the crash reporter.
    void fetch(const std::string& address, const char* breadcrumb);
    // From the player's new address; without one, from the file that has just come with their card.
    void renew(const std::string& playerId, const std::string& address, const char* breadcrumb);

    // Null while it is empty.
    engine::Sprite* picture() const { return picture_.get(); }

private:
    float box_;
    Fit fit_;
    engine::Ref<engine::Sprite> picture_;
    PictureLoads loads_;
};
