#include "engine/scene/layer.h"

#include "engine/scene/director.h"

namespace engine {

Layer::Layer() {
    setAnchor({0.5f, 0.5f});
    setAnchorAffectsPosition(false);
    Node::setContentSize(visibleSize());
}

}  // namespace engine
