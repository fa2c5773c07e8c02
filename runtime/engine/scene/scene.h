#pragma once

#include "engine/scene/node.h"

namespace engine {

// The root of the node tree that is shown. The class of its main layer tells which screen is running. Child 0 is an
// empty node that represents the camera.
class Scene : public Node {
public:
    explicit Scene(Ref<Node> mainLayer = nullptr);

    // Returns the first child with a z of 0 or more, so nodes behind the main layer are skipped. Returns null if there
    // is none.
    Node* mainLayer() const;
};

}  // namespace engine
