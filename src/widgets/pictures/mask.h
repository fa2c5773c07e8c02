#pragma once

#include "engine/scene/clipping_node.h"

// The round hole behind which RoundPicture shows a picture.
class Mask {
public:
    static engine::Ref<engine::Node> disc(float radius);

public:  // Spare: nothing calls these.
    static Mask* getInstance();
    // A hole about its origin. It lies in the middle of the screen until it is placed.
    engine::Ref<engine::ClippingNode> getCircularMask(int radius) const;
};
