/*
 * Builds a tree of 2,000 nodes, in which every fourth node has an endless action and every
 * hundredth has a timer, and then measures the processor time of steps through it. The clock
 * starts after the tree is built, so only the steps count.
 */
#include <ctime>

#include "engine/scene/test_stage.h"
#include "goals.h"

// Measures a frame step of a scene that is as complex as the play scene, without drawing.
namespace {

constexpr int kNodes = 2000;
constexpr int kActions = 500;

engine::Action endlessMove(int i) {
    using namespace engine;
    // The moves and scales come back to where they began, so the load stays the same however many
    // steps run.
    switch (i % 4) {
        case 0:
            return repeatForever(rotateBy(0.1f, 10));
        case 1:
            return repeatForever(sequence(scaleTo(0.2f, 1.2f), scaleTo(0.2f, 1)));
        case 2:
            return repeatForever(sequence(easeOut(moveBy(0.3f, {0, 9}), 0.4f), moveBy(0.3f, {0, -9})));
        default:
            return repeatForever(parallel(fadeTo(0.5f, i % 256), blink(0.5f, 2)));
    }
}

void frameStep(benchmark::State& state) {
    engine::TestStage stage;
    stage.show(engine::create<engine::Layer>());
    engine::Node* panel = nullptr;
    for (int i = 0; i < kNodes; ++i) {
        const auto node = engine::create<engine::Node>();
        // Adds panels of ten nodes to the main layer.
        (i % 10 == 0 ? engine::mainLayer() : panel)->addChild(node);
        // This must follow addChild. Node 10 goes into the main layer and only then becomes the
        // parent of nodes 11 to 19.
        if (i % 10 == 0) panel = node.get();
        // 2000 / 500 is 4, so nodes 0, 4, 8 and so on get the actions 0 to 499, 125 of each kind.
        if (i % (kNodes / kActions) == 0) node->run(endlessMove(i / 4));
        if (i % 100 == 0) node->schedule("blink", 0.5f, [panel] { panel->setVisible(!panel->isVisible()); });
    }
    const std::clock_t start = std::clock();
    for (auto _ : state) stage.step(1.0f / 30);
    const double seconds = static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
    if (engine::mainLayer()->children()[0]->rotation() == 0) return state.SkipWithError("no node has moved");
    bench::report("a frame step with 2,000 nodes and 500 actions, without drawing",
                  1000 * seconds / static_cast<double>(state.iterations()), bench::Goal::AtMost, 1, "ms");
}
BENCHMARK(frameStep)->Unit(benchmark::kMicrosecond);

}  // namespace
