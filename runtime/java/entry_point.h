#pragma once

#include <memory>

#include "engine/scene/application.h"

// Creates the game. The game defines this function, and the library calls it while Java loads the library. At that time
// there is no window, and calls into Java have no effect.
[[gnu::weak]] std::unique_ptr<engine::Application> startGame();

namespace engine {

// Runs the game that startGame has created until it ends, and then destroys it. That also ends all threads of the game,
// which must not run after `main` because they use static objects. Returns false if the game could not be started.
bool runGame();

}  // namespace engine
