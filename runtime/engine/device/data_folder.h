#pragma once

#include <string>

// One folder per user holds everything that is kept: the writable folder, the settings, the protected
// store, and the file of the Java side. It is:
//   1. what the environment variable below names, if it is set and not empty,
//   2. else "quiz" in $XDG_DATA_HOME, or in ~/.local/share when that is not set.
namespace engine {

inline constexpr char kDataFolderVariable[] = "QUIZ_DATA_FOLDER";

// Absolute, ends in "/", and is there. Callable from every thread.
std::string dataFolder();

// For tests, before anything else starts. Settings and protected store are read anew from there.
void setDataFolder(const std::string& folder);

}  // namespace engine
