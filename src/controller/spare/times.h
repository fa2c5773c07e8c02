#pragma once

#include <cstdint>
#include <string>

namespace roles {

// In local time, from seconds since 1970.
std::string currentDay(std::int64_t time);
std::string currentDateTime(std::int64_t time);

std::string flurryRelativeTime(std::int64_t start, std::int64_t end);

}  // namespace roles
