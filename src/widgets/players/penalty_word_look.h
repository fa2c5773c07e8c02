#pragma once

#include "engine/core/color.h"

// How the letters of the penalty word look that a player has not earned, and the ground on which they can be read.
namespace penalty_word {

inline constexpr engine::Color kUnearned{172, 172, 29};
inline constexpr engine::Color kGround{20, 45, 46};

}  // namespace penalty_word
