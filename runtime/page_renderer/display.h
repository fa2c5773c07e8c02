#pragma once

#include <string>

namespace engine {

// Starts a display of our own, which nobody sees, and gives its name. So pages are drawn alike with a screen and
// without one. It ends with this program.
std::string startDisplay();

}  // namespace engine
