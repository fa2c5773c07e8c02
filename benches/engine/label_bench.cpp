#include <ctime>

#include "engine/device/files.h"
#include "engine/scene/stage.h"
#include "engine/text/label.h"
#include "goals.h"

// Texts are measured in the same frame that shows them, hundreds at a time. They may take a quarter of it.
namespace {

using namespace engine;

constexpr int kPanels = 200;
constexpr char kFont[] = "fonts/Lato-Bold.ttf";

// A screen of 2,000 nodes in which all 200 labels change, and their neighbours are placed by them.
void changedLabels(benchmark::State& state) {
    setShippedFolder(ASSETS);
    Stage stage;
    stage.show(create<Layer>());
    std::vector<Ref<Label>> labels;
    std::vector<Ref<Node>> neighbours;
    for (int i = 0; i < kPanels; ++i) {
        auto panel = create<Node>();
        labels.push_back(create<Label>("", kFont, static_cast<float>(20 + i % 5)));
        labels.back()->setMaxLineWidth(300);
        panel->addChild(labels.back());
        for (int other = 0; other < 8; ++other) panel->addChild(create<Node>());
        neighbours.push_back(panel->children().back());
        mainLayer()->addChild(std::move(panel));
    }
    int round = 0;
    const std::clock_t start = std::clock();
    for (auto _ : state) {
        ++round;
        for (int i = 0; i < kPanels; ++i) {
            labels[i]->setString("Player " + std::to_string(round * kPanels + i) + " answered first");
            neighbours[i]->setPosition({labels[i]->width() + 8, labels[i]->height() / 2});
        }
        stage.step(1.0f / 30);
    }
    const double seconds = static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
    bench::report("a frame step with 2,000 nodes in which 200 labels changed, without drawing",
                  1000 * seconds / static_cast<double>(state.iterations()), bench::Goal::AtMost, 8, "ms");
}
BENCHMARK(changedLabels)->Unit(benchmark::kMicrosecond);

void measuredQuestion(benchmark::State& state) {
    setShippedFolder(ASSETS);
    auto hidden = create<Label>("", kFont, 28);
    hidden->setBox({500, 0});
    int round = 0;
    for (auto _ : state) {
        hidden->setString("Which river flows through the capital of the country that won cup number " +
                          std::to_string(++round) + "?");
        benchmark::DoNotOptimize(hidden->height());
    }
}
BENCHMARK(measuredQuestion)->Unit(benchmark::kMicrosecond);

}  // namespace
