#pragma once

#include <string>

// The folder for stored data, such as the writable files, the settings, the protected store, and the settings of the
// Java layer. Its location is:
//   1. the path in the environment variable QUIZ_DATA_FOLDER, if it is set and not empty,
//   2. else "quiz" in $XDG_DATA_HOME, or in ~/.local/share if that is unset or empty.
namespace engine {

inline constexpr char kDataFolderVariable[] = "QUIZ_DATA_FOLDER";

// Returns an absolute path that ends in "/". Creates the folder if necessary. Callable from every thread.
std::string dataFolder();

// Changes the folder for a test. Loads the settings and the protected store from the new folder.
void setDataFolder(const std::string& folder);

}  // namespace engine
