#include "engine/scene/scene.h"

#include <algorithm>
#include <limits>

#include "engine/scene/director.h"

namespace engine {

Scene::Scene(Ref<Node> mainLayer) {
    setContentSize(visibleSize());
    // Adds the node that represents the camera. It has the lowest possible z, so it is always the first child.
    addChild(create<Node>(), std::numeric_limits<int>::min());
    if (mainLayer) addChild(std::move(mainLayer));
}

Node* Scene::mainLayer() const {
    const auto& all = children();
    const auto found = std::find_if(all.begin(), all.end(), [](const auto& child) { return child->z() >= 0; });
    return found == all.end() ? nullptr : found->get();
}

}  // namespace engine
