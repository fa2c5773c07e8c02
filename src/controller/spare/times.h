#pragma once

#include <cstdint>
#include <string>

namespace roles {

// These format a time, which is given in seconds since 1970, as local time.
std::string currentDay(std::int64_t time);
std::string currentDateTime(std::int64_t time);

std::string flurryRelativeTime(std::int64_t start, std::int64_t end);

}  // namespace roles
