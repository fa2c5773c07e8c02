#pragma once

#include <memory>

#include "engine/scene/application.h"

// Creates the game object. The game defines this function. It is called while Java loads the library. At that time
// there is no window, and calls into Java have no effect.
[[gnu::weak]] std::unique_ptr<engine::Application> startGame();

namespace engine {

// Runs the game object that startGame has created. When the game ends, destroys this object. This also ends the threads
// that the object owns. They must not run after `main`, because they use static objects. Returns false if the game
// could not be started.
bool runGame();

}  // namespace engine
