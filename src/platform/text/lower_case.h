#pragma once

#include <string>

namespace quobi {

// Of the letters A to Z only, whatever the machine's language: every other byte stays.
inline std::string lowerCase(std::string text) {
    for (char& c : text) {
        if (c >= 'A' && c <= 'Z') c = static_cast<char>(c - 'A' + 'a');
    }
    return text;
}

}  // namespace quobi
