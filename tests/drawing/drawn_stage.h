#pragma once

#include <SDL2/SDL_hints.h>
#include <gtest/gtest.h>

#include <string>

#include "engine/desktop/window.h"
#include "engine/scene/stage.h"

namespace engine {

// A stage whose frames are really drawn, in a window that needs no display.
class DrawnStage : public Stage {
public:
    explicit DrawnStage(Size frameSize = {640, 960}) : Stage(hiddenWindow(frameSize)) {}

    Window& window() { return static_cast<Window&>(*director().view()); }
    Image picture() { return window().picture(*director().runningScene()); }

private:
    static std::unique_ptr<View> hiddenWindow(Size frameSize) {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        auto window = openWindow("test", frameSize);
        if (!window) throw std::runtime_error("the offscreen driver gives no window");
        return window;
    }
};

// The picture is the saved one. A channel may differ by 12 of 255, and by more in 0.2 % of all pixels, since drivers
// round differently. Otherwise the new picture lands in the folder for temporary files, to be looked at and taken
// over when it is right.
void expectSavedPicture(const Image& image, const std::string& path);

// pictures/NAME.png beside the test.
#ifdef TEST_DATA
inline void expectPicture(const Image& image, const std::string& name) {
    expectSavedPicture(image, std::string(TEST_DATA) + "/pictures/" + name + ".png");
}
#endif

}  // namespace engine
