#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "java/java_values.h"

namespace quobi {
inline constexpr char PLATFORM[] = "android";
}

// The common parameters of all analytics events. events.ini refers to each parameter by its number.
class GeneralParams {
public:
    enum Number {
        Platform = 1,
        OsVersion,
        DeviceName,
        DeviceId,
        Latitude,
        Longitude,
        Gender,  // always empty
        UserId,
        LoginKind,
        IsPaidUser,
        FirstTimeLogin,
        Level,
        RelativeTimeFromLaunch,  // Use getRelativeTimeFromLaunch() to read it.
        InstallerStoreName,
        AppVersion,
        InitialChips,
        AllowedPermissions,
        LocaleLanguage,
    };

    std::string& operator[](Number number) { return values_[number - 1]; }

    // Replaces the parameter numbers in each text with the names and values of the parameters. For example, "1:8"
    // becomes "platform-android:userid-42".
    engine::TextMap fillMap(const engine::TextMap& lists);

    // Returns the time since the login in units of 10,000 seconds, followed by "s", for example "3s" after 30,000
    // seconds. Returns "NA" before the first login.
    const std::string& getRelativeTimeFromLaunch();

    std::int64_t sessionStartTime = 0;  // seconds since 1970, 0 before the first login

private:
    std::string formatParameters(const std::string& parameterNumbers);

    std::array<std::string, LocaleLanguage> values_;
};

// Splits the text at each separator. A separator at the end of the text does not add an empty part.
engine::TextList getVectorFromTokenSeperatedString(std::string_view text, char separator);
