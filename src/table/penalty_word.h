#pragma once

#include <cstddef>
#include <optional>
#include <string_view>

// The server gives a player one letter of this word for each lost round. A player who has all letters is out of the
// game.
inline constexpr std::string_view kPenaltyWord = "YARVEL";

constexpr bool isPenaltyWordComplete(std::string_view letters) { return letters.size() >= kPenaltyWord.size(); }

// Accepts upper and lower case. Returns nullopt if the word does not contain the letter.
constexpr std::optional<std::size_t> indexInPenaltyWord(char letter) {
    const bool isLowerCase = letter >= 'a' && letter <= 'z';
    const std::size_t index = kPenaltyWord.find(isLowerCase ? static_cast<char>(letter - 'a' + 'A') : letter);
    if (index == std::string_view::npos) return std::nullopt;
    return index;
}
