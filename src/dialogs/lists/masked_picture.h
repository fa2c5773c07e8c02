#pragma once

#include <string>

#include "engine/pictures/sprite.h"
#include "engine/scene/clipping_node.h"

// A picture in a row, cut to the shape of another. It has no size: its position is its middle.
class MaskedPicture : public engine::ClippingNode {
public:
    // Pictures are fitted into a square whose side is `box`.
    MaskedPicture(engine::Ref<engine::Sprite> shape, float box);

    // In place of the one before; null changes nothing.
    void show(engine::Ref<engine::Sprite> picture);

private:
    float box_;
};
