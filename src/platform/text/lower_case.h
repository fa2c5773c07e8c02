#pragma once

#include <string>

namespace quobi {

// Converts only the letters A to Z, in every locale. All other bytes stay unchanged.
inline std::string toLowerCase(std::string text) {
    for (char& c : text) {
        if (c >= 'A' && c <= 'Z') c = static_cast<char>(c - 'A' + 'a');
    }
    return text;
}

}  // namespace quobi
