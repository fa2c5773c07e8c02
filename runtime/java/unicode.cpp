/*
 * Decodes and encodes text one code point at a time. toUtf16 shortens its own view through
 * popFirstCharacter until nothing is left, while toUtf8 joins surrogate pairs and hands each code
 * point to appendCharacter. No state is kept between calls, so a sequence that is split over two
 * calls is not joined.
 */
#include "java/unicode.h"

namespace engine {
namespace {

constexpr char32_t kReplacement = 0xFFFD;

bool isHighSurrogate(char16_t unit) { return unit >= 0xD800 && unit < 0xDC00; }
bool isLowSurrogate(char16_t unit) { return unit >= 0xDC00 && unit < 0xE000; }

}  // namespace

char32_t popFirstCharacter(std::string_view& utf8) {
    const auto first = static_cast<unsigned char>(utf8.front());
    utf8.remove_prefix(1);
    if (first < 0x80) return first;
    // Bytes from 0x80 to 0xBF only continue a character, and 0xC0 and 0xC1 could only begin
    // overlong forms.
    if (first < 0xC2 || first > 0xF4) return kReplacement;

    const int following = first < 0xE0 ? 1 : first < 0xF0 ? 2 : 3;
    char32_t character = first & (0x3F >> following);
    // Some first bytes limit the second byte further, because overlong forms, surrogates and characters above U+10FFFF
    // are invalid.
    unsigned lowest = first == 0xE0 ? 0xA0 : first == 0xF0 ? 0x90 : 0x80;
    unsigned highest = first == 0xED ? 0x9F : first == 0xF4 ? 0x8F : 0xBF;
    for (int i = 0; i < following; ++i) {
        const unsigned next = utf8.empty() ? 0 : static_cast<unsigned char>(utf8.front());
        // A missing byte counts as 0 and fails here, too. The byte that does not fit stays in the
        // view, because it may start the next character: E2 41 gives U+FFFD, then the letter A.
        if (next < lowest || next > highest) return kReplacement;
        character = character << 6 | (next & 0x3F);
        utf8.remove_prefix(1);
        lowest = 0x80;
        highest = 0xBF;
    }
    return character;
}

// Does not check its argument: the caller must not pass surrogates or values above U+10FFFF.
void appendCharacter(std::string& utf8, char32_t character) {
    const auto tail = [&](int shift) { utf8 += static_cast<char>(0x80 | (character >> shift & 0x3F)); };
    if (character < 0x80) {
        utf8 += static_cast<char>(character);
    } else if (character < 0x800) {
        utf8 += static_cast<char>(0xC0 | character >> 6);
        tail(0);
    } else if (character < 0x10000) {
        utf8 += static_cast<char>(0xE0 | character >> 12);
        tail(6);
        tail(0);
    } else {
        utf8 += static_cast<char>(0xF0 | character >> 18);
        tail(12);
        tail(6);
        tail(0);
    }
}

std::u16string toUtf16(std::string_view utf8) {
    std::u16string utf16;
    utf16.reserve(utf8.size());
    while (!utf8.empty()) {
        const char32_t character = popFirstCharacter(utf8);
        if (character < 0x10000) {
            utf16 += static_cast<char16_t>(character);
        } else {
            // 0xD7C0 is 0xD800 - (0x10000 >> 10). So U+1F600 gives 0xD7C0 + 0x7D = 0xD83D, then
            // 0xDE00.
            utf16 += static_cast<char16_t>(0xD7C0 + (character >> 10));
            utf16 += static_cast<char16_t>(0xDC00 | (character & 0x3FF));
        }
    }
    return utf16;
}

std::string toUtf8(std::u16string_view utf16) {
    std::string utf8;
    utf8.reserve(utf16.size());
    for (std::size_t i = 0; i < utf16.size(); ++i) {
        const char16_t unit = utf16[i];
        if (isHighSurrogate(unit) && i + 1 < utf16.size() && isLowSurrogate(utf16[i + 1])) {
            // Also moves i past the low half, which would otherwise be read again as a lone
            // surrogate.
            appendCharacter(utf8, 0x10000 + ((unit & 0x3FFu) << 10) + (utf16[++i] & 0x3FFu));
        } else {
            appendCharacter(utf8, isHighSurrogate(unit) || isLowSurrogate(unit) ? kReplacement : unit);
        }
    }
    return utf8;
}

}  // namespace engine
