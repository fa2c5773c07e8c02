#pragma once

#include <string_view>

// The language of the device. Other tables list the languages in the order of this enum.
namespace engine {

enum class Language {
    English,
    Chinese,
    French,
    Italian,
    German,
    Spanish,
    Dutch,
    Russian,
    Korean,
    Japanese,
    Hungarian,
    Portuguese,
    Arabic,
    Norwegian,
    Polish,
    Turkish,
    Ukrainian,
    Romanian,
    Bulgarian,
};

// Returns the language from setLanguage(), or else that of the system's locale. An unknown language becomes English.
Language currentLanguage();
void setLanguage(Language language);

// Returns the language of a locale such as "de_DE.UTF-8", or English if it is unknown.
Language languageOfLocale(std::string_view locale);

}  // namespace engine
