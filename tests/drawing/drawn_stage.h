#pragma once

#include <SDL2/SDL_hints.h>
#include <gtest/gtest.h>

#include <string>

#include "engine/desktop/window.h"
#include "engine/scene/test_stage.h"

namespace engine {

// A stage that really draws its frames, in a window that needs no display.
class DrawnStage : public TestStage {
public:
    explicit DrawnStage(Size frameSize = {640, 960}) : TestStage(hiddenWindow(frameSize)) {}

    Window& window() { return static_cast<Window&>(*director().view()); }
    Image drawScene() { return window().renderToImage(*director().runningScene()); }

private:
    static std::unique_ptr<View> hiddenWindow(Size frameSize) {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        auto window = openWindow("test", frameSize);
        if (!window) throw std::runtime_error("the offscreen driver gives no window");
        return window;
    }
};

struct PictureTolerance {
    // A pixel may have any color between those of the pixels that are at most this far away in the other picture.
    int distance = 0;
    double maxDifferentShare = 0.002;  // the share of all pixels that may differ
};

// Compares a picture with the saved one. Drivers round differently, so each color channel may differ by 12 of 255, and
// by default 0.2 % of all pixels may differ by more. If the pictures differ, the new one is saved in the folder for
// temporary files. Look at it, and replace the saved picture if the new one is right.
void expectSavedPicture(const Image& image, const std::string& path, const PictureTolerance& tolerance = {});

// Compares the picture with pictures/NAME.png in the folder of the test.
#ifdef TEST_DATA
inline void expectPicture(const Image& image, const std::string& name, const PictureTolerance& tolerance = {}) {
    expectSavedPicture(image, std::string(TEST_DATA) + "/pictures/" + name + ".png", tolerance);
}
#endif

}  // namespace engine
