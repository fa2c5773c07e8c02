/*
 * Converts typed settings to and from the texts that file_ stores by key. A getter returns its
 * fallback if the key is absent or the text does not parse as the requested type. The setters do
 * not save; settings() registers a flush for the normal end of the process.
 */
#include "engine/device/settings.h"

#include "engine/device/data_folder.h"

#include <charconv>
#include <cstdlib>

namespace engine {
namespace {

template <typename Number>
Number parseNumber(const std::optional<std::string>& text, Number fallback) {
    // The whole text must be a number in the range of the type. For an int, "12" gives 12, but "",
    // "12px", "1.5" and "99999999999" give the fallback.
    if (!text) return fallback;
    Number number;
    const char* end = text->data() + text->size();
    const auto [stop, error] = std::from_chars(text->data(), end, number);
    return error == std::errc() && stop == end ? number : fallback;
}

template <typename Number>
std::string formatNumber(Number number) {
    // Large enough for each int and double: the shortest exact form of a double needs at most 24
    // characters.
    char digits[32];
    return std::string(digits, std::to_chars(digits, std::end(digits), number).ptr);
}

}  // namespace

// Only these exact spellings count, so "1" or "TRUE" gives the fallback.
bool Settings::getBool(std::string_view key, bool fallback) const {
    const auto text = file_.get(key);
    if (text == "true") return true;
    if (text == "false") return false;
    return fallback;
}

int Settings::getInt(std::string_view key, int fallback) const { return parseNumber(file_.get(key), fallback); }

double Settings::getDouble(std::string_view key, double fallback) const {
    return parseNumber(file_.get(key), fallback);
}

// A stored empty text is returned as it is, without the fallback.
std::string Settings::getText(std::string_view key, std::string_view fallback) const {
    return file_.get(key).value_or(std::string(fallback));
}

void Settings::setBool(std::string_view key, bool value) { file_.set(key, value ? "true" : "false"); }
void Settings::setInt(std::string_view key, int value) { file_.set(key, formatNumber(value)); }
void Settings::setDouble(std::string_view key, double value) { file_.set(key, formatNumber(value)); }
void Settings::setText(std::string_view key, std::string_view value) { file_.set(key, value); }

Settings& settings() {
    // Never destroyed, because other threads may read settings until the process ends.
    static auto* settings = [] {
        // Needs the prefix engine:: because the local variable `settings` hides the function. The
        // initializer runs once, so the handler is registered once.
        std::atexit([] { engine::settings().flush(); });
        return new Settings(dataFolder() + kSettingsFile);
    }();
    return *settings;
}

}  // namespace engine
