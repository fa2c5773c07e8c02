#pragma once

#include "engine/core/color.h"

// The colour of penalty word letters that a player has not earned, and a background colour on which they are readable.
namespace penalty_word {

inline constexpr engine::Color kUnearnedLetterColor{172, 172, 29};
inline constexpr engine::Color kBackgroundColor{20, 45, 46};

}  // namespace penalty_word
