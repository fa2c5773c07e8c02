#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Helper functions for texts and files.
namespace practice {

std::string encodeBase64(std::string_view bytes);
std::string decodeBase64(std::string_view text);  // Returns an empty text for invalid Base64.

std::int64_t parseNumber(std::string_view text);  // Returns the number at the start of the text, or 0.
std::string withCommas(std::int64_t number);      // such as "10,000"
std::string toLowerCase(std::string_view text);
std::string_view trim(std::string_view text);
std::vector<std::string> split(std::string_view text, char separator);  // Trims each part.
std::string fingerprint(std::string_view bytes);                        // a short hash

std::optional<std::string> readFile(const std::string& path);
// Replaces the file in one step, so that other programs never read an incomplete text.
[[nodiscard]] bool replaceFile(const std::string& path, std::string_view bytes);

}  // namespace practice
