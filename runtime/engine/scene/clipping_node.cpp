/*
 * Passes the stencil and the alpha threshold on as the clip shape of the node.
 */
#include "engine/scene/clipping_node.h"

namespace engine {

ClippingNode::ClippingNode(Ref<Node> stencil) : stencil_(std::move(stencil)) { setOpacityAffectsChildren(true); }

std::optional<ClipShape> ClippingNode::clipShape() const { return ClipShape{stencil_.get(), alphaThreshold_}; }

}  // namespace engine
