#pragma once

#include "engine/scene/node.h"

namespace engine {

// The root of what is on stage. Child 0 is its camera; the layer added next is the main layer, by whose class
// one tells which screen is running.
class Scene : public Node {
public:
    explicit Scene(Ref<Node> mainLayer = nullptr);

    // Also when something was put behind it. Null when there is none.
    Node* mainLayer() const;
};

}  // namespace engine
