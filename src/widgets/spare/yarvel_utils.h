#pragma once

#include <cstdint>
#include <string>

// Functions that are implemented only on another platform. Here they return fixed values. GameHelper has the working
// versions.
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
