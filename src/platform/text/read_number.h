#pragma once

#include <concepts>
#include <cstdint>
#include <limits>
#include <string_view>
#include <utility>

namespace quobi {

// Reads the whole number at the start of an external text. White space and one sign may precede the number. Any text
// after the number is ignored. Returns 0 if there is no number. If the number does not fit into the type, returns the
// smallest or largest value of the type.
std::int64_t readInt64(std::string_view text);

template <std::integral Number = int>
Number readNumber(std::string_view text) {
    using Limits = std::numeric_limits<Number>;
    const std::int64_t number = readInt64(text);
    if (std::cmp_less(number, Limits::min())) return Limits::min();
    if (std::cmp_greater(number, Limits::max())) return Limits::max();
    return static_cast<Number>(number);
}

// Reads a number that may have a decimal point or an exponent. The decimal separator is a point in every locale.
// Returns 0 if the number is too large or too small.
double readDecimalNumber(std::string_view text);

}  // namespace quobi
