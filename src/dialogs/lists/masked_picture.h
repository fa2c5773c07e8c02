#pragma once

#include <string>

#include "engine/pictures/sprite.h"
#include "engine/scene/clipping_node.h"

// A picture that is clipped to the shape of another picture. The node has no size; its position is the center of the
// picture.
class MaskedPicture : public engine::ClippingNode {
public:
    // Each picture is scaled to fit into a square. `pictureSize` is the length of its sides.
    MaskedPicture(engine::Ref<engine::Sprite> shape, float pictureSize);

    // Replaces the current picture. Does nothing if `picture` is null.
    void show(engine::Ref<engine::Sprite> picture);

private:
    float pictureSize_;
};
