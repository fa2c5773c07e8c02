#pragma once

#include <optional>
#include <string>
#include <string_view>

// Access to files by name. A relative name refers to a file in the assets folder; an absolute path is used unchanged.
// Callable from every thread.
namespace engine {

// Returns the folder for files such as downloads, logs and databases. The path is absolute and ends in "/".
std::string writableFolder();

// Returns the absolute path of the file, or "" if it does not exist.
std::string fullPath(std::string_view name);
bool fileExists(std::string_view name);

// Returns the content of the file, or "" if it cannot be read.
std::string readFile(std::string_view name);
// Returns nullopt if the file cannot be read, so that callers can distinguish a missing file from an empty one.
std::optional<std::string> tryReadFile(std::string_view name);

// Accepts only absolute paths. A relative path means an asset, and assets are read-only. Returns false on any failure,
// such as a full disk.
[[nodiscard]] bool writeFile(std::string_view path, std::string_view bytes);

// Returns the folder of the program, or of the shared library if a Java program has loaded it. The path ends in "/".
std::string programFolder();

// Returns the folder of the files that are shipped with the program. By default it is "assets" beside the binary.
std::string assetsFolder();
void setAssetsFolder(const std::string& folder);

}  // namespace engine
