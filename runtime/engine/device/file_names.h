#pragma once

#include <string>
#include <string_view>

// Sheets, effects and bitmap fonts name their picture as seen from their own folder.
namespace engine {

inline std::string fileBeside(std::string_view file, std::string_view name) {
    return std::string(file.substr(0, file.find_last_of('/') + 1)).append(name);
}

}  // namespace engine
