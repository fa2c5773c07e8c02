#pragma once

#include "engine/drawing/canvas.h"
#include "engine/scene/node.h"

// Shows its children only inside the shape of its stencil. Touches are not clipped: children also receive touches
// outside the stencil.
namespace engine {

class ClippingNode : public Node {
public:
    // The stencil is a single node that draws a shape, such as a sprite or a polygon. It is placed in this node's
    // coordinate space, but is not a child.
    explicit ClippingNode(Ref<Node> stencil);

    // With a threshold of 1 or more, the children are visible in the whole shape of the stencil, even where it is
    // transparent. With a lower threshold, they are visible only where the stencil has a higher alpha. They are partly
    // visible up to halfway between the threshold and 1, so that a picture with a soft border gives a soft edge.
    void setAlphaThreshold(float threshold) { alphaThreshold_ = threshold; }

    std::optional<ClipShape> clipShape() const override;

private:
    Ref<Node> stencil_;
    float alphaThreshold_ = 1;
};

}  // namespace engine
