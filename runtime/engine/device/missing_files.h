#pragma once

#include <string>
#include <string_view>
#include <vector>

// The assets that were requested but could not be used, such as pictures, fonts and sounds. The game continues without
// them, and tests check the list. Callable from every thread.
namespace engine {

// Adds the file to the list, and logs an error if it is new there.
void reportMissingFile(std::string_view name);
std::vector<std::string> missingFiles();
void clearMissingFiles();

}  // namespace engine
