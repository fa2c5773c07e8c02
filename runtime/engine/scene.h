#pragma once

#include "engine/node.h"

namespace engine {

// The root of what is on stage. Child 0 is its camera, child 1 the main layer, by whose class one tells
// which screen is running.
class Scene : public Node {
public:
    explicit Scene(Ref<Node> mainLayer = nullptr);

    Node* mainLayer() const { return children().size() > 1 ? children()[1].get() : nullptr; }
};

}  // namespace engine
