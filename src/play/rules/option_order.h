#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <string_view>
#include <vector>

#include "protocol/game/questions.h"

// The order of a question's options below the board, from top to bottom.

inline constexpr std::size_t kOptionSlots = 4;

// Shuffles the options in a fixed way: the same number of options always gets the same order.
void shuffleOptions(std::vector<YarvelOption>& options);

// Puts each option whose position is "1" to "4" into that slot, if the slot exists and is free. Distributes the other
// options over the remaining slots at random.
std::vector<YarvelOption> randomizeOptions(const std::vector<YarvelOption>& options, std::uint32_t seed);

// Shuffles the options, removes surplus options and assigns the others to the slots. The texts in `requiredTexts` are
// never removed: the correct answer and the result of the public poll. The seed does not influence which options are
// removed.
std::vector<YarvelOption> arrangeOptions(std::vector<YarvelOption> options,
                                         std::initializer_list<std::string_view> requiredTexts, std::uint32_t seed);

// Returns the options that are shown with an advertisement: its call to action, which is meant for the top position,
// and up to three alternates.
std::vector<YarvelOption> makeAdvertisementOptions(const std::string& callToAction,
                                                   const std::vector<YarvelOption>& alternates);
