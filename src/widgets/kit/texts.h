#pragma once

#include <cstdint>
#include <string>

// What screens do to texts and times before they show them.

struct TimeSpan {
    std::int64_t days = 0;
    int hours = 0;
    int minutes = 0;
    int seconds = 0;
    friend bool operator==(const TimeSpan&, const TimeSpan&) = default;
};

// Less than nothing counts as nothing. The wording is each screen's own.
TimeSpan splitSeconds(std::int64_t seconds);
// As on a clock: "07". Longer numbers stay whole.
std::string twoDigits(std::int64_t number);

// To be shown, in any script. Compare what others sent by quobi::lowerCase.
std::string inCapitals(std::string text);
std::string withFirstCapital(std::string text);
