#pragma once

#include <concepts>
#include <cstdint>
#include <limits>
#include <string_view>
#include <utility>

namespace quobi {

// The whole number that a text from outside begins with, after white space and one sign; 0 when it begins with none.
// What follows the digits is not looked at. A number that is too large or small gives the nearest one there is.
std::int64_t readLongNumber(std::string_view text);

template <std::integral Number = int>
Number readNumber(std::string_view text) {
    using Limits = std::numeric_limits<Number>;
    const std::int64_t number = readLongNumber(text);
    if (std::cmp_less(number, Limits::min())) return Limits::min();
    if (std::cmp_greater(number, Limits::max())) return Limits::max();
    return static_cast<Number>(number);
}

// The same for a number that may have a fraction or an exponent, in the form of the C locale. One that is too large or
// small gives 0.
double readDecimalNumber(std::string_view text);

}  // namespace quobi
