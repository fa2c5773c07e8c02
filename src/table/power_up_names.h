#pragma once

#include <string_view>

// The server's names of the power-ups at a table. Players also tell each other by these which one they have used.
inline constexpr std::string_view kFiftyFifty = "50-50";
inline constexpr std::string_view kSecondChance = "2nd chance";
inline constexpr std::string_view kPublicPoll = "public poll";
