#pragma once

#include "engine/scene/node.h"

namespace engine {

// A node as large as the visible size that lies with its lower left corner at its position. Screens and
// panels derive from it. It hears touches and keys only through listeners, like any node.
class Layer : public Node {
public:
    Layer();
};

}  // namespace engine
