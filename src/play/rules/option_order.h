#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <string_view>
#include <vector>

#include "protocol/game/questions.h"

// In which order a question's options stand under the board, the topmost first.

inline constexpr std::size_t kOptionSlots = 4;

// Always the same for the same number of options.
void shuffleOptions(std::vector<YarvelOption>& options);

// An option whose position is "1" to "4" gets that slot, unless there is no such slot or another option has it. The
// others are drawn for the slots that are left.
std::vector<YarvelOption> randomizeOptions(const std::vector<YarvelOption>& options, std::uint32_t seed);

// Both of the above, and no more options than there are slots. Those that are left out are the same for every seed, and
// never the wanted ones, which are the right answer and what the public poll tells.
std::vector<YarvelOption> arrangeOptions(std::vector<YarvelOption> options,
                                         std::initializer_list<std::string_view> wanted, std::uint32_t seed);

// What an advertisement offers in place of a question's options: its call to action on top, then the alternates.
std::vector<YarvelOption> advertisementOptions(const std::string& callToAction,
                                               const std::vector<YarvelOption>& alternates);
