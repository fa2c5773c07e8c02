#pragma once

#include "engine/scene/node.h"

namespace engine {

// A node that is as large as the visible area, unless another size is set. Its position refers to its lower left
// corner. Screens and many panels derive from this class. Like other nodes, a layer receives touches and keys through
// listeners.
class Layer : public Node {
public:
    Layer();
};

}  // namespace engine
