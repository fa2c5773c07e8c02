#pragma once

#include <cstddef>
#include <optional>
#include <string_view>

// The word whose letters the server hands out for lost rounds. Whoever holds all of them is out of the game.
inline constexpr std::string_view kPenaltyWord = "YARVEL";

constexpr bool completesPenaltyWord(std::string_view letters) { return letters.size() >= kPenaltyWord.size(); }

// In either case; nothing for a character that is not in the word.
constexpr std::optional<std::size_t> placeInPenaltyWord(char letter) {
    const bool small = letter >= 'a' && letter <= 'z';
    const std::size_t place = kPenaltyWord.find(small ? static_cast<char>(letter - 'a' + 'A') : letter);
    if (place == std::string_view::npos) return std::nullopt;
    return place;
}
