#pragma once

#include <string>

namespace quobi {

// Returns two lower-case hexadecimal digits for each byte.
template <typename Bytes>
std::string toHex(const Bytes& bytes) {
    std::string text;
    for (const unsigned char byte : bytes) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

}  // namespace quobi
