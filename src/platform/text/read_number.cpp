#include "platform/text/read_number.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <system_error>

namespace quobi {

namespace {

// Skips white space and a plus sign, because std::from_chars() does not accept them.
std::string_view skipToNumber(std::string_view text) {
    text.remove_prefix(std::min(text.find_first_not_of(" \t\n\v\f\r"), text.size()));
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    return text;
}

}  // namespace

std::int64_t readInt64(std::string_view text) {
    text = skipToNumber(text);
    std::int64_t number = 0;
    if (std::from_chars(text.data(), text.data() + text.size(), number).ec != std::errc::result_out_of_range) {
        return number;
    }
    using Limits = std::numeric_limits<std::int64_t>;
    return text.starts_with('-') ? Limits::min() : Limits::max();
}

double readDecimalNumber(std::string_view text) {
    text = skipToNumber(text);
    double number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return std::isfinite(number) ? number : 0;  // std::from_chars() also accepts "inf" and "nan".
}

}  // namespace quobi
