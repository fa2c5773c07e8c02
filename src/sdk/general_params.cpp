/*
 * Turns lists of parameter numbers into texts with the names and current values of the parameters.
 * fillMap hands each list to formatParameters, which splits it and uses each number to look up a
 * name in kNames and a value in values_. The values must be set before that; just the time since
 * the login is refreshed on the way.
 */
#include "sdk/general_params.h"

#include "engine/device/device_clock.h"
#include "platform/text/read_number.h"
#include "platform/text/split_text.h"

namespace {

// The order must follow GeneralParams::Number, which starts at 1: UserId is 8, so its name is at
// index 7. A missing entry would shift the later names and leave a null pointer at the end.
constexpr std::array<const char*, GeneralParams::LocaleLanguage> kNames = {
    "platform",
    "osversion",
    "devicename",
    "deviceid",
    "latitude",
    "longitude",
    "gender",
    "userid",
    "logintype",
    "ispaiduser",
    "firsttimelogin",
    "level",
    "relativetimefromlaunch",
    "installerstorename",
    "appversion",
    "initial_chips",
    "allowed_permissions",
    "locale_language",
};

}  // namespace

engine::TextMap GeneralParams::fillMap(const engine::TextMap& lists) {
    engine::TextMap filled;
    for (const auto& [name, list] : lists) filled[name] = formatParameters(list);
    return filled;
}

std::string GeneralParams::formatParameters(const std::string& parameterNumbers) {
    std::string text;
    for (const std::string& item : getVectorFromTokenSeperatedString(parameterNumbers, ':')) {
        const int number = quobi::readNumber(item);
        // Numbers outside 1 to 18 are skipped, which keeps `number - 1` inside both arrays.
        if (number < Platform || number > LocaleLanguage) continue;
        if (number == RelativeTimeFromLaunch) getRelativeTimeFromLaunch();
        if (!text.empty()) text += ':';
        text.append(kNames[number - 1]).append("-").append(values_[number - 1]);
    }
    return text;
}

const std::string& GeneralParams::getRelativeTimeFromLaunch() {
    std::string& time = (*this)[RelativeTimeFromLaunch];
    if (sessionStartTime > 0) {
        // The integer division drops the remainder: 25,000 seconds give "2s", and 9,999 seconds
        // give "0s".
        time = std::to_string((static_cast<std::int64_t>(engine::unixTime()) - sessionStartTime) / 10000) + "s";
    } else if (time.empty()) {
        time = "NA";
    }
    return time;
}

engine::TextList getVectorFromTokenSeperatedString(std::string_view text, char separator) {
    engine::TextList parts = quobi::splitText(text, {&separator, 1});
    // "1:8:" is split into "1", "8" and "", and the last part is dropped. back() needs at least
    // one part, so splitText must return one even for an empty text.
    if (parts.back().empty()) parts.pop_back();
    return parts;
}
