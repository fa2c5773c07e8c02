#include "talk/clock.h"

#include <atomic>
#include <chrono>

#include "talk/thread.h"

namespace talk_base {

namespace {

std::atomic<std::uint64_t> stands_at = 0;  // 0 while the clock runs
std::atomic<std::uint64_t> ahead = 0;      // what manual clocks have added, or held back by wrapping around

std::uint64_t RunningTime() {
    using namespace std::chrono;
    const auto since_start = duration_cast<milliseconds>(steady_clock::now().time_since_epoch());
    return static_cast<std::uint64_t>(since_start.count()) + 1 + ahead;
}

}  // namespace

std::uint64_t Time() {
    const std::uint64_t standing = stands_at;
    return standing != 0 ? standing : RunningTime();
}

ManualClock::ManualClock() {
    stands_at = RunningTime();
    Thread::WakeAll();
}

ManualClock::~ManualClock() {
    ahead += stands_at - RunningTime();
    stands_at = 0;
    Thread::WakeAll();
}

void ManualClock::Advance(std::uint64_t milliseconds) {
    stands_at += milliseconds;
    Thread::WakeAll();
}

bool ManualClock::IsInstalled() { return stands_at != 0; }

}  // namespace talk_base
