#include "engine/device/device_clock.h"

#include <atomic>
#include <chrono>
#include <cmath>
#include <limits>

namespace engine {
namespace {

constexpr double kRealTime = std::numeric_limits<double>::quiet_NaN();
std::atomic<double> test_time{kRealTime};

}  // namespace

double currentTime() {
    const double set = test_time;
    if (!std::isnan(set)) return set;
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration<double>(std::chrono::floor<std::chrono::microseconds>(now)).count();
}

TestClock::TestClock(double time) { set(time); }
TestClock::~TestClock() { test_time = kRealTime; }
void TestClock::set(double time) { test_time = time; }
void TestClock::advance(double seconds) { test_time += seconds; }

}  // namespace engine
