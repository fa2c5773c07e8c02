#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "java/java_values.h"

namespace quobi {
inline constexpr char PLATFORM[] = "android";
}

// What the trackers may learn with every event. The ini files know each parameter by its number.
class GeneralParams {
public:
    enum Number {
        Platform = 1,
        OsVersion,
        DeviceName,
        DeviceId,
        Latitude,
        Longitude,
        Gender,  // nobody knows it
        UserId,
        LoginKind,
        IsPaidUser,
        FirstTimeLogin,
        Level,
        RelativeTimeFromLaunch,  // read it with getRelativeTimeFromLaunch
        InstallerStoreName,
        AppVersion,
        InitialChips,
        AllowedPermissions,
        LocaleLanguage,
    };

    std::string& operator[](Number number) { return values_[number - 1]; }

    // Makes "platform-android:userid-42" of "1:8", for each name of a tracker.
    engine::TextMap fillMap(const engine::TextMap& lists);

    // Since the login, in steps of 10,000 seconds.
    const std::string& getRelativeTimeFromLaunch();

    std::int64_t sessionStartTime = 0;  // seconds since 1970, 0 before the first login

private:
    std::string describe(const std::string& list);

    std::array<std::string, LocaleLanguage> values_;
};

// The texts between the separators; one at the very end ends the last text.
engine::TextList getVectorFromTokenSeperatedString(std::string_view text, char separator);
