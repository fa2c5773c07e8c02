#pragma once

#include <optional>
#include <string>
#include <string_view>

// Files by name, from every thread. A relative name means a file shipped with the program, an
// absolute path means itself.
namespace engine {

// Absolute, ends in "/", and is there. The place for downloads, logs and databases.
std::string writableFolder();

// Where the file lies, "" when there is none.
std::string fullPath(std::string_view name);
bool fileExists(std::string_view name);

// All its bytes, unchanged; empty when it cannot be read.
std::string readFile(std::string_view name);
// The same for those to whom an empty file is not the same as none.
std::optional<std::string> tryReadFile(std::string_view name);

// Takes absolute paths only: shipped files are never written. False also when the disk is full.
[[nodiscard]] bool writeFile(std::string_view path, std::string_view bytes);

// Of the program, or of the shared library that a Java program has loaded; ends in "/".
std::string folderOfThisCode();

// Shipped files lie in the folder "assets" beside this code.
std::string shippedFolder();
void setShippedFolder(const std::string& folder);

}  // namespace engine
