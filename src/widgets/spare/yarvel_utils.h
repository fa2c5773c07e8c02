#pragma once

#include <cstdint>
#include <string>

// Placeholder functions that do nothing or return fixed values. Use GameHelper instead, for example to format amounts
// of coins or to vibrate.
class YarvelUtils {
public:
    static YarvelUtils* getInstance() {
        static YarvelUtils instance;
        return &instance;
    }

    bool saveAsPNG(const std::string& /*path*/) const { return false; }
    bool saveAsJPG(const std::string& /*path*/) const { return false; }
    void removeFileAt(const std::string& /*path*/) const {}
    std::string getUniqueIdentifier() const { return "00000000-0000-0000-0000-000000000000"; }
    std::string getAppVersion() const { return "1.0"; }
    std::string getChipsInShortFormat(std::int64_t /*amount*/) const { return "1.0"; }
    std::string getChipsInFormat(std::int64_t /*amount*/) const { return "1.0"; }
    void playVibration() const {}
    std::string getCurrencyCode() const { return ""; }
    float GetSystemVersion() const { return 0; }
    bool isDeepLinkUrl(const std::string& /*url*/) const { return false; }
};
