#pragma once

#include <string>
#include <string_view>
#include <vector>

// Shipped files that were asked for and could not be used: pictures, sheets, fonts, sounds, effects. The
// game goes on without them; tests read the list. Callable from every thread.
namespace engine {

// Writes an error line the first time.
void noteMissingFile(std::string_view name);
std::vector<std::string> missingFiles();
void forgetMissingFiles();

}  // namespace engine
