#pragma once

struct SDL_Window;

namespace engine {

// SDL calls every window minimised that is out of sight, also one on another workspace. False when the window manager
// says that it is only that.
bool isReallyMinimised(SDL_Window& window);

}  // namespace engine
