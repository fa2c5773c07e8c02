#pragma once

#include <string_view>

// The language of the device. Servers know these numbers.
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

// From the system's locale unless set; English when unknown.
Language currentLanguage();
void setLanguage(Language language);

// Of a locale such as "de_DE.UTF-8".
Language languageOf(std::string_view locale);

}  // namespace engine
