#pragma once

#include <string>
#include <string_view>

#include "engine/device/settings.h"

namespace quobi {

// Accesses the settings store with a prefix for each component. The prefix is put directly before the key.
class SharedPreference {
public:
    static SharedPreference* getInstance() {
        static SharedPreference instance;
        return &instance;
    }

    static std::string getKey(std::string_view prefix, std::string_view key) { return std::string(prefix).append(key); }

    void setBoolForKey(std::string_view key, bool value, std::string_view prefix) {
        engine::settings().setBool(getKey(prefix, key), value);
    }
    void setIntegerForKey(std::string_view key, int value, std::string_view prefix) {
        engine::settings().setInt(getKey(prefix, key), value);
    }
    void setStringForKey(std::string_view key, std::string_view value, std::string_view prefix) {
        engine::settings().setText(getKey(prefix, key), value);
    }

    // The following functions return false, 0 or "" if the key is missing.
    bool getBoolForKey(std::string_view key, std::string_view prefix) const {
        return engine::settings().getBool(getKey(prefix, key));
    }
    int getIntegerForKey(std::string_view key, std::string_view prefix) const {
        return engine::settings().getInt(getKey(prefix, key));
    }
    std::string getStringForKey(std::string_view key, std::string_view prefix) const {
        return engine::settings().getText(getKey(prefix, key));
    }
};

}  // namespace quobi
