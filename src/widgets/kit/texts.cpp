/*
 * Splits durations and changes the case of texts letter by letter. Both case functions rely on
 * appendUpperCase(), which removes one letter from the front of the view.
 */
#include "widgets/kit/texts.h"

#include <glib.h>

#include "java/unicode.h"

namespace {

// Keeps Georgian letters as they are. Georgian is written without capitals, and most fonts do not contain them.
void appendUpperCase(std::string& capitals, std::string_view& rest) {
    const char32_t letter = engine::popFirstCharacter(rest);
    const bool isGeorgian = letter >= U'\u10D0' && letter <= U'\u10FF';
    engine::appendCharacter(capitals, isGeorgian ? letter : g_unichar_toupper(letter));
}

}  // namespace

TimeSpan splitSeconds(std::int64_t seconds) {
    if (seconds <= 0) return {};
    // Each unit keeps what the next larger one leaves over: 90061 s gives 1 day, 1 hour, 1 minute
    // and 1 second.
    return {.days = seconds / 86400,
            .hours = static_cast<int>(seconds / 3600 % 24),
            .minutes = static_cast<int>(seconds / 60 % 60),
            .seconds = static_cast<int>(seconds % 60)};
}

std::string toUpperCase(std::string text) {
    std::string capitals;
    for (std::string_view rest = text; !rest.empty();) appendUpperCase(capitals, rest);
    return capitals;
}

std::string capitalizeFirstLetter(std::string text) {
    std::string changed;
    std::string_view rest = text;
    if (!rest.empty()) appendUpperCase(changed, rest);
    // The view now starts after the first letter, so the remainder is copied unchanged.
    return changed.append(rest);
}

std::string padToTwoDigits(std::int64_t number) {
    // Other numbers get no zero: 123 stays "123" and -5 stays "-5".
    return std::string(number >= 0 && number < 10 ? "0" : "").append(std::to_string(number));
}
