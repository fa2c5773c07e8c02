/*
 * Measures labels in three situations: many short texts that change in every frame, one question
 * that is measured again and again, and very long texts that are hard to lay out. The first two
 * use a new text each time, so an earlier result for the same text cannot help. The third draws
 * its labels directly into a canvas that discards the triangles, and looks for the longest frame
 * instead of the usual one.
 */
#include <glib.h>

#include <ctime>

#include "engine/device/files.h"
#include "engine/drawing/canvas.h"
#include "engine/scene/test_stage.h"
#include "engine/text/glyph_atlas.h"
#include "engine/text/label.h"
#include "goals.h"

// Measures the layout of texts. Hundreds of texts may change in one frame, and their layout may use a quarter of its
// time.
namespace {

using namespace engine;

constexpr int kPanels = 200;
constexpr char kFont[] = "fonts/Lato-Bold.ttf";

// Changes all 200 labels in a screen of 2,000 nodes, and places other nodes beside them.
void changedLabels(benchmark::State& state) {
    setAssetsFolder(ASSETS);
    TestStage stage;
    stage.show(create<Layer>());
    std::vector<Ref<Label>> labels;
    std::vector<Ref<Node>> neighbours;
    for (int i = 0; i < kPanels; ++i) {
        auto panel = create<Node>();
        labels.push_back(create<Label>("", kFont, static_cast<float>(20 + i % 5)));
        labels.back()->setMaxLineWidth(300);
        panel->addChild(labels.back());
        // The panel, its label and these eight nodes make ten, so 200 panels give 2,000 nodes.
        for (int other = 0; other < 8; ++other) panel->addChild(create<Node>());
        neighbours.push_back(panel->children().back());
        mainLayer()->addChild(std::move(panel));
    }
    int round = 0;
    const std::clock_t start = std::clock();
    for (auto _ : state) {
        ++round;
        for (int i = 0; i < kPanels; ++i) {
            // The numbers do not repeat: round 1 uses 200 to 399, round 2 uses 400 to 599.
            labels[i]->setString("Player " + std::to_string(round * kPanels + i) + " answered first");
            // This asks for the size of the new text before the step, so the layout cannot wait
            // until then.
            neighbours[i]->setPosition({labels[i]->width() + 8, labels[i]->height() / 2});
        }
        stage.step(1.0f / 30);
    }
    const double seconds = static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
    bench::report("a frame step with 2,000 nodes in which 200 labels changed, without drawing",
                  1000 * seconds / static_cast<double>(state.iterations()), bench::Goal::AtMost, 8, "ms");
}
BENCHMARK(changedLabels)->Unit(benchmark::kMicrosecond);

// Reports no goal of its own. The time comes from the benchmark library and includes building the
// string.
void measuredQuestion(benchmark::State& state) {
    setAssetsFolder(ASSETS);
    auto hidden = create<Label>("", kFont, 28);
    hidden->setBoxSize({500, 0});
    int round = 0;
    for (auto _ : state) {
        hidden->setString("Which river flows through the capital of the country that won cup number " +
                          std::to_string(++round) + "?");
        benchmark::DoNotOptimize(hidden->height());
    }
}
BENCHMARK(measuredQuestion)->Unit(benchmark::kMicrosecond);

// An extreme text. No player would write it, but anybody can send it.
struct ExtremeText {
    const char* name;
    std::string text;
};
// The order of the list must not depend on the label, because measureLongestFrame picks the same
// index for all its labels.
std::vector<ExtremeText> makeExtremeTexts(int label) {
    constexpr int count = 30'000;
    const auto repeated = [&](std::string_view part) {
        std::string text;
        for (int i = 0; i < count; ++i) text += part;
        return text;
    };
    // Each label gets different letters.
    const auto row = [&](gunichar first, int letters) {
        std::string text;
        char letter[6];
        for (int i = 0; i < count; ++i) {
            // The remainder keeps the letters in their range, and each label starts a fifth of the
            // range further on. With 20,000 letters, label 1 starts at letter 4,000 and begins
            // again at the first one after 16,000 steps. The length is passed because
            // g_unichar_to_utf8 writes no terminating zero.
            text.append(letter, g_unichar_to_utf8(first + (i + label * letters / 5) % letters, letter));
        }
        return text;
    };
    return {{"lines", repeated("a\n")},
            {"one very long word", repeated("x")},
            {"spaces", repeated(" ")},
            {"lines from right to left", repeated("שלום\n")},
            {"changes of direction", repeated("aש")},
            {"combining marks", repeated("\u0301")},
            {"lines of combining marks", repeated("a\u0301\u0302\n")},
            {"joined emoji", repeated("👩\u200D")},
            {"emoji", row(0x1F300, 0x300)},
            {"Chinese letters", row(0x4E00, 20'000)},
            {"changes of script", repeated("aक文אі")},
            {"letters that no font has", row(0x50000, 60'000)}};
}

// The labels are drawn without a scene, so the constructor begins the item that they draw into.
// What remains to be measured is the work of the labels themselves.
struct NullCanvas : Canvas {
    NullCanvas() { beginItem({.node = nullptr, .toWorld = {}, .tint = colors::white, .clip = nullptr}); }
    void drawTriangles(const Texture*, std::span<const Vertex>) override {}
};

// Simulates the arrival of a question and its four options: creates the labels, fits them into their boxes and draws
// them for some frames. Returns the longest time of a frame in milliseconds.
double measureLongestFrame(TestStage& stage, std::size_t textIndex) {
    std::vector<Ref<Label>> labels;
    for (int i = 0; i < 5; ++i) {
        labels.push_back(create<Label>(makeExtremeTexts(i)[textIndex].text, kFont, 38));
        labels.back()->setMaxLineWidth(500);
    }
    double longest = 0;
    for (int frame = 0; frame < 5; ++frame) {
        stage.step();
        NullCanvas sheet;
        glyphAtlas().beginFrame();
        // The clock starts here, so creating the texts and stepping the stage are not counted.
        const std::clock_t start = std::clock();
        for (const auto& label : labels) {
            // Only the first frame tries font sizes: 20 down to 14 for the question, 20 and 19 for
            // each option. That makes 7 + 4 * 2 = 15 layouts. The later frames only draw, which
            // also catches work that was put off until then.
            const int sizes = frame > 0 ? 0 : label == labels.front() ? 7 : 2;
            for (int size = 0; size < sizes; ++size) {
                label->setFont(kFont, static_cast<float>(20 - size));
                benchmark::DoNotOptimize(label->height());
            }
            label->draw(sheet);
        }
        longest = std::max(longest, 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
    }
    return longest;
}

void excessiveTexts(benchmark::State& state) {
    setAssetsFolder(ASSETS);
    TestStage stage;
    // Uses the font once beforehand, so that the cost of its first use does not count for the
    // first text.
    create<Label>("a", kFont, 20)->height();
    // These serve only for the names and the number of texts. The measured labels get their own.
    const auto texts = makeExtremeTexts(0);
    for (auto _ : state) {
        for (std::size_t i = 0; i < texts.size(); ++i) {
            bench::report(std::string("the longest frame with excessive texts: ") + texts[i].name,
                          measureLongestFrame(stage, i), bench::Goal::AtMost, 100, "ms");
        }
    }
}
BENCHMARK(excessiveTexts)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
