#pragma once

// Values for the time that a download stays in the cache, in seconds.
namespace lifetimes {
inline constexpr int kDefault = 0;  // roles::Downloads then uses one day
inline constexpr int kHalfHour = 1800;
inline constexpr int kHour = 3600;
inline constexpr int kDay = 24 * kHour;
inline constexpr int kFiveDays = 5 * kDay;
inline constexpr int kWeek = 7 * kDay;
inline constexpr int kMonth = 30 * kDay;
inline constexpr int kTwoMonths = 60 * kDay;
inline constexpr int kHalfYear = 180 * kDay;
}  // namespace lifetimes
