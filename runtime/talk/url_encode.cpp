#include "talk/url_encode.h"

namespace talk_base {

std::string UrlEncodeString(std::string_view text) {
    constexpr std::string_view kUnescaped = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789-_.!~*'()";
    constexpr char kDigits[] = "0123456789ABCDEF";

    std::string encoded;
    encoded.reserve(text.size());
    for (const char c : text) {
        if (kUnescaped.find(c) != std::string_view::npos) {
            encoded += c;
        } else if (c == ' ') {
            encoded += '+';
        } else {
            const auto byte = static_cast<unsigned char>(c);
            encoded += {'%', kDigits[byte >> 4], kDigits[byte & 15]};
        }
    }
    return encoded;
}

}  // namespace talk_base
