/*
 * Gives a new layer the size of the visible area and a central anchor.
 */
#include "engine/layer.h"

#include "engine/director.h"

namespace engine {

Layer::Layer() {
    setAnchor({0.5f, 0.5f});
    setAnchorCounts(false);
    Node::setContentSize(visibleSize());
}

}  // namespace engine
