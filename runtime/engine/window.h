#pragma once

#include <memory>
#include <string>

#include "engine/view.h"

// The window of the game, which draws with OpenGL ES 2. With SDL's video driver "offscreen" it needs no
// display.
namespace engine {

// Of the given size in pixels, or as large as suits the screen. Null, with an error line, when it cannot
// be made.
std::unique_ptr<View> openWindow(const std::string& title, Size pixels = {});

}  // namespace engine
