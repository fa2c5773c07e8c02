#pragma once

struct SDL_Window;

namespace engine {

// Returns false if the window manager says that the window is not minimised. This check is needed because SDL may also
// report a window on another workspace as minimised.
bool isWindowMinimised(SDL_Window& window);

}  // namespace engine
