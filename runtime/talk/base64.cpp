#include "talk/base64.h"

#include <cstdint>

namespace talk_base {
namespace {

constexpr std::string_view kDigits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr std::string_view kWhiteSpace = " \t\r\n\v\f";

constexpr auto kValues = [] {
    struct {
        int8_t of[256];
    } values{};
    for (int8_t& value : values.of) value = -1;
    for (size_t i = 0; i < kDigits.size(); ++i) {
        values.of[static_cast<unsigned char>(kDigits[i])] = static_cast<int8_t>(i);
    }
    return values;
}();

}  // namespace

std::string Base64Encode(std::string_view bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t i = 0; i < bytes.size(); i += 3) {
        const std::string_view group = bytes.substr(i, 3);
        uint32_t bits = 0;
        for (size_t k = 0; k < 3; ++k) bits = bits << 8 | (k < group.size() ? static_cast<unsigned char>(group[k]) : 0);
        for (size_t k = 0; k < 4; ++k) text += k <= group.size() ? kDigits[bits >> (18 - 6 * k) & 63] : '=';
    }
    return text;
}

Base64Decoded Base64Decode(std::string_view text, Base64Mode mode) {
    const bool strict = mode == Base64Mode::Strict;
    Base64Decoded decoded;
    decoded.bytes.reserve(text.size() / 4 * 3 + 2);

    uint32_t bits = 0;
    size_t digits = 0;
    size_t fill = 0;
    for (const char c : text) {
        const int value = kValues.of[static_cast<unsigned char>(c)];
        if (c == '=') {
            ++fill;
        } else if (value < 0) {
            if (strict && kWhiteSpace.find(c) == kWhiteSpace.npos) return decoded;
        } else if (fill > 0) {
            return decoded;  // nothing may follow the fill
        } else {
            bits = bits << 6 | static_cast<uint32_t>(value);
            // The first digit of a group of four completes no byte, each further one does.
            const size_t spare = 6 - 2 * (digits % 4);
            if (digits++ % 4 != 0) decoded.bytes += static_cast<char>(bits >> spare);
        }
    }
    const size_t wanted_fill = (4 - digits % 4) % 4;
    decoded.valid = wanted_fill < 3 && (strict ? fill == wanted_fill : true);
    return decoded;
}

}  // namespace talk_base
