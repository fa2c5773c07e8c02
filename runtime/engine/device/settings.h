#pragma once

#include "engine/device/key_value_file.h"

// The settings store: engine::settings().getBool("VIBRATION", true). A new value can be read at once. The changes are
// saved at the end of each frame step and at the end of the program. Any text can be a key. Secrets belong in the
// protected store instead. Callable from every thread.
namespace engine {

class Settings {
public:
    explicit Settings(const std::string& path) : file_(path) {}

    // The getters return the fallback when the key does not exist or its value cannot be read as this type.
    bool getBool(std::string_view key, bool fallback = false) const;
    int getInt(std::string_view key, int fallback = 0) const;
    double getDouble(std::string_view key, double fallback = 0) const;
    std::string getText(std::string_view key, std::string_view fallback = "") const;

    void setBool(std::string_view key, bool value);
    void setInt(std::string_view key, int value);
    void setDouble(std::string_view key, double value);
    void setText(std::string_view key, std::string_view value);

    void remove(std::string_view key) { file_.remove(key); }
    // Removes all entries for which `shouldRemove` returns true.
    void removeIf(bool (*shouldRemove)(std::string_view key, std::string_view text)) { file_.removeIf(shouldRemove); }

    // Saves the changes to the file. Returns false on failure.
    bool flush() { return file_.save(); }

    void open(const std::string& path) { file_.open(path); }

private:
    KeyValueFile file_;
};

inline constexpr char kSettingsFile[] = "settings";  // in the data folder
Settings& settings();

}  // namespace engine
