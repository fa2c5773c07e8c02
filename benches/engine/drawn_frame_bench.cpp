#include <GLES2/gl2.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>

#include "engine/desktop/window.h"
#include "engine/pictures/polygon.h"
#include "engine/pictures/sprite.h"
#include "engine/scene/clipping_node.h"
#include "engine/scene/color_layer.h"
#include "engine/scene/test_stage.h"
#include "engine/text/label.h"
#include "goals.h"

// Measures a drawn frame of a scene that is as complex as the play scene, with the software renderer. GALLIUM_NOOP=1
// turns off the rasterisation. What remains is the work for the processor of a phone.
namespace {

using namespace engine;

// Creates a circle with a soft edge. Most of its border is transparent.
Ref<Texture> makeSoftCircle(int width, int height, Color color) {
    Image image(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const float far = std::hypot(2.0f * x / width - 1, 2.0f * y / height - 1);
            image.at(x, y) = color.withAlpha(static_cast<std::uint8_t>(255 * std::clamp(4 - 4 * far, 0.0f, 1.0f)));
        }
    }
    return create<Texture>(std::move(image));
}

class HeavyScene : public Layer {
public:
    HeavyScene() {
        addChild(create<GradientLayer>(Color{60, 30, 140}, Color{20, 140, 200}));
        addBigPictures();
        addSheetPictures();
        addLabels();
        addMasks();
        // Something always moves in the real play scene.
        children().at(1)->run(repeatForever(sequence(moveBy(1, {30, 0}), moveBy(1, {-30, 0}))));
    }

private:
    // Adds 40 overlapping sprites of 400 x 390 points, with ten different pictures.
    void addBigPictures() {
        for (int i = 0; i < 10; ++i) {
            const auto texture = makeSoftCircle(400, 390, {static_cast<std::uint8_t>(25 * i), 120, 200});
            for (int k = 0; k < 4; ++k) {
                auto sprite = Sprite::fromTexture(texture);
                sprite->setPosition({200.0f + static_cast<float>((i * 4 + k) * 53 % 240),
                                     195.0f + static_cast<float>((i * 4 + k) * 97 % 570)});
                addChild(sprite);
            }
        }
    }

    void addSheetPictures() {
        const Ref<Texture> sheets[] = {makeSoftCircle(1024, 1024, colors::yellow),
                                       makeSoftCircle(1024, 1024, colors::red),
                                       makeSoftCircle(1024, 1024, colors::white)};
        for (int i = 0; i < 150; ++i) {
            auto sprite = Sprite::fromTexture(sheets[i % 3]);
            sprite->setTextureRect(
                {static_cast<float>(i % 10) * 60 + 200, static_cast<float>(i / 10) * 40 + 200, 50, 36});
            sprite->setPosition({static_cast<float>(i % 10) * 64 + 32, static_cast<float>(i / 10) * 64 + 32});
            addChild(sprite);
        }
    }

    void addLabels() {
        for (int i = 0; i < 60; ++i) {
            auto label = create<Label>("Player " + std::to_string(i) + " has 1,250 coins", "", 16.0f + i % 5 * 4);
            label->setPosition({static_cast<float>(i % 3) * 210 + 110, static_cast<float>(i / 3) * 47 + 20});
            addChild(label);
        }
    }

    void addMasks() {
        std::vector<Vec2> circle;
        for (int i = 0; i < 200; ++i) {
            const float angle = 0.05f * static_cast<float>(i);
            circle.push_back({60 * std::cos(angle), 60 * std::sin(angle)});
        }
        for (int i = 0; i < 8; ++i) {
            auto mask = create<ClippingNode>(create<Polygon>(circle, Color{0, 0, 0, 0}, 2, colors::white));
            mask->setPosition({static_cast<float>(i % 4) * 150 + 90, static_cast<float>(i / 4) * 150 + 90});
            auto picture = Sprite::fromTexture(makeSoftCircle(200, 200, {200, static_cast<std::uint8_t>(30 * i), 90}));
            picture->setScale(0.6f);
            mask->addChild(picture);
            addChild(mask);
        }
    }
};

// Returns the time until the last pixel is drawn.
double measureFrame(TestStage& stage) {
    using Clock = std::chrono::steady_clock;
    const auto start = Clock::now();
    stage.step(1.0f / 30);
    glFinish();
    return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

// Returns null and reports an error if the window cannot be opened.
std::unique_ptr<Window> hiddenWindow(benchmark::State& state, float width) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    auto window = openWindow("bench", {width, width * 1.5f});
    if (!window) state.SkipWithError("the window could not be opened");
    return window;
}

// At a width of 640 pixels, the pictures are drawn in their original size. At 720 pixels, all of them are scaled and
// smoothed. On a busy machine, start the program with `chrt -f 10`. Otherwise the result is too high, because the
// renderer uses all cores at once.
void drawnFrame(benchmark::State& state) {
    auto window = hiddenWindow(state, static_cast<float>(state.range()));
    if (!window) return;
    TestStage stage(std::move(window));
    director().setDesignResolution({640, 960}, Director::FixedSide::Width);
    stage.show(create<HeavyScene>());
    std::vector<double> times;
    for (auto _ : state) times.push_back(measureFrame(stage));
    const bool rasterises = !std::getenv("GALLIUM_NOOP");
    const std::string what = "a frame of a complex scene, " + std::to_string(state.range()) + " pixels wide, " +
                             (rasterises ? "drawn" : "without rasterising");
    bench::report(what, bench::median(times), bench::Goal::AtMost, rasterises ? 16.5 : 0.3, "ms");
}
BENCHMARK(drawnFrame)->Arg(640)->Arg(720)->Iterations(200)->Unit(benchmark::kMillisecond);

void drawCalls(benchmark::State& state) {
    auto opened = hiddenWindow(state, 640);
    if (!opened) return;
    const Window& window = *opened;
    TestStage stage(std::move(opened));
    stage.show(create<HeavyScene>());
    // Only the first frame also draws the masks.
    for (auto _ : state) benchmark::DoNotOptimize(window.drawCallCount());
    bench::report("draw calls for a frame of a complex scene", window.drawCallCount(), bench::Goal::AtMost, 60,
                  "calls");
}
BENCHMARK(drawCalls)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
