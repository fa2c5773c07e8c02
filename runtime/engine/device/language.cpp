/*
 * Maps locale names to the enum Language and holds the language chosen for the process. Until
 * setLanguage() is called, currentLanguage() reads the environment again on each call.
 */
#include "engine/device/language.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

namespace engine {
namespace {

std::optional<Language> chosen;

std::string_view systemLocale() {
    // The order matters: LC_ALL overrides LC_MESSAGES, which overrides LANG. An empty variable
    // counts as unset.
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(variable);
        if (value && *value) return value;
    }
    return {};
}

}  // namespace

// "de_DE.UTF-8" is cut to "de", which has index 4 and so becomes Language::German. "C" and an
// empty locale are not found and give English.
Language languageOfLocale(std::string_view locale) {
    // In the order of the enum Language.
    constexpr std::string_view codes[] = {"en", "zh", "fr", "it", "de", "es", "nl", "ru", "ko", "ja",
                                          "hu", "pt", "ar", "no", "pl", "tr", "uk", "ro", "bg"};
    std::string_view code = locale.substr(0, locale.find_first_of("_-.@"));
    if (code == "nb" || code == "nn") code = "no";
    const auto found = std::find(std::begin(codes), std::end(codes), code);
    return found == std::end(codes) ? Language::English : static_cast<Language>(found - std::begin(codes));
}

Language currentLanguage() { return chosen ? *chosen : languageOfLocale(systemLocale()); }

void setLanguage(Language language) { chosen = language; }

}  // namespace engine
