#pragma once

struct SDL_Window;

namespace engine {

// SDL reports every window that is out of sight as minimised, even one on another workspace. Returns false if the
// window manager says that the window is not minimised.
bool isReallyMinimised(SDL_Window& window);

}  // namespace engine
