#pragma once

#include <string>
#include <string_view>

// Converts text between UTF-8 and UTF-16. Invalid bytes or code units are replaced with U+FFFD.
namespace engine {

std::u16string toUtf16(std::string_view utf8);
std::string toUtf8(std::u16string_view utf16);

// Removes the first character from `utf8` and returns it. `utf8` must not be empty.
char32_t popFirstCharacter(std::string_view& utf8);
void appendCharacter(std::string& utf8, char32_t character);

}  // namespace engine
