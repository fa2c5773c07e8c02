/*
 * Returns the system time unless a TestClock has stored a time in the shared atomic variable,
 * which unixTime() checks first.
 */
#include "engine/device/device_clock.h"

#include <atomic>
#include <chrono>
#include <cmath>
#include <limits>

namespace engine {
namespace {

// NaN means that no test time is set. So 0 and negative times remain usable in tests.
constexpr double kRealTime = std::numeric_limits<double>::quiet_NaN();
std::atomic<double> testTime{kRealTime};

}  // namespace

double unixTime() {
    const double set = testTime;
    if (!std::isnan(set)) return set;
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration<double>(std::chrono::floor<std::chrono::microseconds>(now)).count();
}

TestClock::TestClock(double time) { set(time); }
TestClock::~TestClock() { testTime = kRealTime; }
void TestClock::set(double time) { testTime = time; }
void TestClock::advance(double seconds) { testTime += seconds; }

}  // namespace engine
