#pragma once

#include <memory>
#include <string>

#include "engine/pictures/image.h"
#include "engine/scene/view.h"

// The window of the game, which draws with OpenGL ES 2. A resized window shows the same frame larger or smaller, with
// black bars if the shape of the window differs. Opening the window needs a display, unless SDL's video driver
// "offscreen" is requested.
namespace engine {

class Window : public View {
public:
    // Returns the picture that saveScreenshot would save.
    virtual Image renderToImage(const Node& scene) = 0;
    // Returns the number of draw calls of the last frame, which can also come from renderToImage(). Every draw call
    // takes time, however little it draws.
    virtual int drawCallCount() const = 0;
};

// Opens a window of the given size in pixels, or more pixels if the display is scaled. Without a size, the window gets
// one that suits the screen. Returns null and logs an error if the window cannot be opened.
std::unique_ptr<Window> openWindow(const std::string& name, Size sizeInPixels = {});

}  // namespace engine
