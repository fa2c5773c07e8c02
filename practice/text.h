#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Small things done to texts and files.
namespace practice {

std::string encodeBase64(std::string_view bytes);
std::string decodeBase64(std::string_view text);  // nothing when the text is no Base64

std::int64_t numberIn(std::string_view text);  // what it begins with, else 0
std::string withCommas(std::int64_t number);   // "10,000", as the game writes its amounts
std::string lowerCase(std::string_view text);
std::string_view trimmed(std::string_view text);
std::vector<std::string> split(std::string_view text, char separator);  // each piece trimmed
std::string fingerprint(std::string_view bytes);                        // short, and the same in every run

std::optional<std::string> readFile(const std::string& path);
// The file is whole at every moment, old or new.
[[nodiscard]] bool replaceFile(const std::string& path, std::string_view bytes);

}  // namespace practice
