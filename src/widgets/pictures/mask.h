#pragma once

#include "engine/scene/clipping_node.h"

// Creates the circle to which RoundPicture clips its picture.
class Mask {
public:
    static engine::Ref<engine::Node> makeCircle(float radius);

public:  // The rest of this class is unused so far, but kept for later features.
    static Mask* getInstance();
    // Returns a node that clips its children to a circle around its origin. Its initial position is the center of the
    // screen.
    engine::Ref<engine::ClippingNode> getCircularMask(int radius) const;
};
