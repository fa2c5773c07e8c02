#pragma once

#include <memory>
#include <string>

#include "engine/pictures/image.h"
#include "engine/scene/view.h"

// The window of the game, which draws with OpenGL ES 2. At another size than its first it shows the same frame larger
// or smaller, between black bars. It needs a display unless SDL's video driver "offscreen" is asked for.
namespace engine {

class Window : public View {
public:
    // What `save` saves.
    virtual Image picture(const Node& scene) = 0;
    // How many the last picture took; each costs time, however little it draws.
    virtual int drawCalls() const = 0;
};

// Of the given size in pixels, or as large as suits the screen. Null, with an error line, when it cannot
// be made.
std::unique_ptr<Window> openWindow(const std::string& name, Size pixels = {});

}  // namespace engine
