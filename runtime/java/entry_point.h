#pragma once

#include <memory>

#include "engine/scene/application.h"

// The game defines this function; the library calls it while it is being loaded, when there is no window
// yet and calls into Java find nothing.
[[gnu::weak]] std::unique_ptr<engine::Application> startGame();

namespace engine {

// Runs what startGame has made and then ends it, with all its threads: none may outlast main, as the statics that they
// read do not. False when it could not be launched.
bool runGame();

}  // namespace engine
