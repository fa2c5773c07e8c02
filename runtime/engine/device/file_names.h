#pragma once

#include <string>
#include <string_view>

// Returns the path of the file `name` in the same folder as `file`. Sprite sheets, particle effects and bitmap fonts
// contain only the name of their picture, because it is in the same folder.
namespace engine {

inline std::string siblingPath(std::string_view file, std::string_view name) {
    return std::string(file.substr(0, file.find_last_of('/') + 1)).append(name);
}

}  // namespace engine
