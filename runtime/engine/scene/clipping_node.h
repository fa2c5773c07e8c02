#pragma once

#include "engine/drawing/canvas.h"
#include "engine/scene/node.h"

// Shows its children only where its stencil covers. It has no size of its own, so its middle is (0, 0),
// which is the middle of a circle. It does not limit touches.
namespace engine {

class ClippingNode : public Node {
public:
    // A sprite, nine-slice or polygon, held here but no child, placed in this node's space.
    explicit ClippingNode(Ref<Node> stencil = nullptr);

    void setStencil(Ref<Node> stencil) { stencil_ = std::move(stencil); }
    const Ref<Node>& stencil() const { return stencil_; }
    // 1 or more: the stencil's whole shape, also where it is transparent. Below: only its pixels that are
    // more opaque than this; those less than half way from there to opaque count in part, so that the soft
    // border of a picture gives a soft edge.
    void setAlphaThreshold(float threshold) { alphaThreshold_ = threshold; }

    std::optional<ClipShape> clip() const override;

private:
    Ref<Node> stencil_;
    float alphaThreshold_ = 1;
};

}  // namespace engine
