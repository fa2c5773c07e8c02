#pragma once

#include <string>

namespace engine {

// Starts a virtual X display and returns its name. It is not visible on any screen, so pages look the same on machines
// with and without a screen. The display ends together with this program.
std::string startVirtualDisplay();

}  // namespace engine
