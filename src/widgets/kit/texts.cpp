#include "widgets/kit/texts.h"

namespace {
char capitalOf(char letter) { return letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 'a' + 'A') : letter; }
}  // namespace

TimeSpan splitSeconds(std::int64_t seconds) {
    if (seconds <= 0) return {};
    return {.days = seconds / 86400,
            .hours = static_cast<int>(seconds / 3600 % 24),
            .minutes = static_cast<int>(seconds / 60 % 60),
            .seconds = static_cast<int>(seconds % 60)};
}

std::string inCapitals(std::string text) {
    for (char& letter : text) letter = capitalOf(letter);
    return text;
}

std::string withFirstCapital(std::string text) {
    if (!text.empty()) text.front() = capitalOf(text.front());
    return text;
}

std::string twoDigits(std::int64_t number) {
    return std::string(number >= 0 && number < 10 ? "0" : "").append(std::to_string(number));
}
