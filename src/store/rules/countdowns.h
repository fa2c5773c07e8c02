#pragma once

#include <cstdint>
#include <string>

// What the energy store and the daily bonus say about the time until the next gift.

struct EnergyReading;

// What stands in the place of the countdown to the next free energy; empty while there is something to count down.
std::string refillMessage(std::int64_t secondsLeft, const EnergyReading& level);
// "1 H 2 M 5 S", "1 Min 5 Sec", "7 Seconds".
std::string refillTimeText(std::int64_t seconds);

// Tells how long it is from this time of day until midnight.
std::string returnReminder(int hour, int minute);
