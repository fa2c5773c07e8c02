#include "engine/scene.h"

#include <limits>

#include "engine/director.h"

namespace engine {

Scene::Scene(Ref<Node> mainLayer) {
    setContentSize(visibleSize());
    // First whatever z the others have.
    addChild(create<Node>(), std::numeric_limits<int>::min());
    if (mainLayer) addChild(std::move(mainLayer));
}

}  // namespace engine
