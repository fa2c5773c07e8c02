#pragma once

#include "engine/scene/clipping_node.h"

// Makes clipping nodes that show a disc about their origin. For a player's picture there is RoundPicture.
class Mask {
public:
    static Mask* getInstance();

    // It lies in the middle of the screen until it is placed.
    engine::Ref<engine::ClippingNode> getCircularMask(int radius) const;
    static engine::Ref<engine::Node> disc(float radius);
};
