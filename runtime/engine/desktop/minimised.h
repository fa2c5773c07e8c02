#pragma once

struct SDL_Window;

namespace engine {

// Returns false if the window manager says that the window is not minimised. This check is needed because SDL reports
// every window that is out of sight as minimised, even one on another workspace.
bool isWindowMinimised(SDL_Window& window);

}  // namespace engine
