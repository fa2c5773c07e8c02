#pragma once

#include <cstdint>
#include <string>

// Texts in the energy store and the daily bonus panel about the time until the next gift.

struct EnergyLevel;

// Returns the message that replaces the countdown to the next free energy. Returns an empty string while the countdown
// is running.
std::string refillMessage(std::int64_t secondsLeft, const EnergyLevel& level);
// Returns a text such as "1 H 2 M 5 S", "1 Min 5 Sec" or "7 Seconds".
std::string formatRefillTime(std::int64_t seconds);

// Returns a text with the time that remains until midnight. `hour` and `minute` are the current time.
std::string dailyRewardReminder(int hour, int minute);
