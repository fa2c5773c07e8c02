#include "engine/scene/test_stage.h"

#include <algorithm>

#include "engine/core/main_thread.h"

namespace engine {

TestStage::TestStage(Size frameSize) : TestStage(std::make_unique<HeadlessView>(frameSize)) {}

TestStage::TestStage(std::unique_ptr<View> view) {
    claimMainThread();
    resetDirector();
    director().setView(std::move(view));
}

TestStage::~TestStage() {
    // Pauses the director first, so that step() ends the program without running another frame.
    director().pause();
    director().end();
    director().step(0);
    resetDirector();
}

void TestStage::step(float dt) { director().step(dt); }

void TestStage::run(float seconds) {
    constexpr float frame = 1.0f / 30;
    // A remainder this small comes from rounding, so no step is run for it.
    for (; seconds > 1e-4f; seconds -= frame) step(std::min(seconds, frame));
}

void TestStage::show(Ref<Node> mainLayer) {
    showScene(create<Scene>(std::move(mainLayer)));
    step();
}

void TestStage::tap(Vec2 point) {
    touch(point);
    endTouch(point);
}

void TestStage::drag(Vec2 from, Vec2 to) {
    touch(from);
    moveTouch(to);
    endTouch(to);
}

}  // namespace engine
