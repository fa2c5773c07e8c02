#include "engine/scene/stage.h"

#include <algorithm>

#include "engine/core/main_thread.h"

namespace engine {

Stage::Stage(Size frameSize) : Stage(std::make_unique<NoView>(frameSize)) {}

Stage::Stage(std::unique_ptr<View> view) {
    claimMainThread();
    resetDirector();
    director().setView(std::move(view));
}

Stage::~Stage() {
    // Pauses the director first, so that the last step() only removes the scene and does not run another frame.
    director().pause();
    director().end();
    director().step(0);
    resetDirector();
}

void Stage::step(float dt) { director().step(dt); }

void Stage::run(float seconds) {
    constexpr float frame = 1.0f / 30;
    // A remainder this small comes from rounding, so no step is run for it.
    for (; seconds > 1e-4f; seconds -= frame) step(std::min(seconds, frame));
}

void Stage::show(Ref<Node> mainLayer) {
    showScene(create<Scene>(std::move(mainLayer)));
    step();
}

void Stage::tap(Vec2 point) {
    touch(point);
    lift(point);
}

void Stage::drag(Vec2 from, Vec2 to) {
    touch(from);
    move(to);
    lift(to);
}

}  // namespace engine
