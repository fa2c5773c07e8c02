#pragma once

#include "engine/device/text_table.h"

// The settings store: engine::settings().getBool("VIBRATION", true). Callable from every thread.
// Any text is a key. A value is readable at once; the frame step flushes at its end, and so does the end
// of the program. No secrets here: those go to the protected store.
namespace engine {

class Settings {
public:
    explicit Settings(const std::string& path) : texts_(path) {}

    // The fallback is returned when the key is missing or its value cannot be read as the asked type.
    bool getBool(std::string_view key, bool fallback = false) const;
    int getInt(std::string_view key, int fallback = 0) const;
    double getDouble(std::string_view key, double fallback = 0) const;
    std::string getText(std::string_view key, std::string_view fallback = "") const;

    void setBool(std::string_view key, bool value);
    void setInt(std::string_view key, int value);
    void setDouble(std::string_view key, double value);
    void setText(std::string_view key, std::string_view value);

    void remove(std::string_view key) { texts_.remove(key); }
    // Every key of which this is true.
    void removeIf(bool (*isOver)(std::string_view key, std::string_view text)) { texts_.removeIf(isOver); }

    // Writes the file if anything has changed. False when that fails.
    bool flush() { return texts_.save(); }

    void open(const std::string& path) { texts_.open(path); }

private:
    TextTable texts_;
};

inline constexpr char kSettingsFile[] = "settings";  // in the data folder
Settings& settings();

}  // namespace engine
