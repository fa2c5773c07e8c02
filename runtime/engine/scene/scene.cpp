#include "engine/scene/scene.h"

#include <algorithm>
#include <limits>

#include "engine/scene/director.h"

namespace engine {

Scene::Scene(Ref<Node> mainLayer) {
    setContentSize(visibleSize());
    // The lowest possible z keeps this node the first child, whatever z the other children have.
    addChild(create<Node>(), std::numeric_limits<int>::min());
    if (mainLayer) addChild(std::move(mainLayer));
}

Node* Scene::mainLayer() const {
    const auto& all = children();
    const auto found = std::find_if(all.begin(), all.end(), [](const auto& child) { return child->z() >= 0; });
    return found == all.end() ? nullptr : found->get();
}

}  // namespace engine
