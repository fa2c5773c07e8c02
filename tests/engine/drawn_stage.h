#pragma once

#include <SDL2/SDL_hints.h>
#include <gtest/gtest.h>

#include <string>

#include "engine/stage.h"
#include "engine/window.h"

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

// The picture is the saved one, tests/engine/pictures/NAME.png. A channel may differ by `each`, and by more in
// `few` of all pixels: drawing programs round differently. Otherwise the new picture is saved beside the tests'
// other output, to be looked at and taken over when it is right.
void expectPicture(const Image& image, const std::string& name, int each = 12, double few = 0.002);

}  // namespace engine
