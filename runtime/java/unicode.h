#pragma once

#include <string>
#include <string_view>

// Text between UTF-8 and UTF-16. Whatever is not valid becomes U+FFFD; nothing is refused.
namespace engine {

std::u16string toUtf16(std::string_view utf8);
std::string toUtf8(std::u16string_view utf16);

// Takes the first character off `utf8`, which must not be empty.
char32_t takeCharacter(std::string_view& utf8);
void appendCharacter(std::string& utf8, char32_t character);

}  // namespace engine
