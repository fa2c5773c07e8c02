#include "engine/scene/clipping_node.h"

namespace engine {

ClippingNode::ClippingNode(Ref<Node> stencil) : stencil_(std::move(stencil)) { setPassesOpacity(true); }

std::optional<ClipShape> ClippingNode::clip() const {
    if (!stencil_) return {};
    return ClipShape{stencil_.get(), alphaThreshold_};
}

}  // namespace engine
