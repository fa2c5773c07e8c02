#pragma once

#include <cstdint>
#include <string>

// Functions that format texts and durations for display.

struct TimeSpan {
    std::int64_t days = 0;
    int hours = 0;
    int minutes = 0;
    int seconds = 0;
    friend bool operator==(const TimeSpan&, const TimeSpan&) = default;
};

// Splits a duration into days, hours, minutes and seconds. A negative duration counts as 0.
TimeSpan splitSeconds(std::int64_t seconds);
// Adds a leading zero to a number from 0 to 9, as on a clock: "07".
std::string padToTwoDigits(std::int64_t number);

// These functions also convert letters outside ASCII. They are meant for text on the screen. To compare external text,
// use quobi::toLowerCase.
std::string toUpperCase(std::string text);
std::string capitalizeFirstLetter(std::string text);
