/*
 * Formats times as text for the device's time zone, and differences as seconds with six decimals.
 */
#include "controller/spare/times.h"

#include <ctime>

namespace roles {
namespace {

std::string localTime(std::int64_t time, const char* format) {
    const std::time_t moment = time;
    std::tm parts{};
    if (!localtime_r(&moment, &parts)) return {};
    char text[80];
    // strftime returns 0 if the text does not fit, which gives an empty string.
    return {text, std::strftime(text, sizeof text, format, &parts)};
}

}  // namespace

std::string currentDay(std::int64_t time) { return localTime(time, "%Y-%m-%d"); }
std::string currentDateTime(std::int64_t time) { return localTime(time, "%Y-%m-%d.%X"); }

// From 100 to 160 gives "60.000000".
std::string flurryRelativeTime(std::int64_t start, std::int64_t end) { return std::to_string(end - start) + ".000000"; }

}  // namespace roles
