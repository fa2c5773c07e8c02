#pragma once

#include "engine/scene/node.h"

namespace engine {

// The root of the node tree that is shown. Child 0 is its camera. The layer that is added next is the main layer, whose
// class tells which screen is running.
class Scene : public Node {
public:
    explicit Scene(Ref<Node> mainLayer = nullptr);

    // Returns the first child with a z of 0 or more, so nodes behind the main layer are skipped. Returns null if there
    // is none.
    Node* mainLayer() const;
};

}  // namespace engine
