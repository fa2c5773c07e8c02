#include "talk/clock.h"

#include <time.h>

#include <atomic>

#include "talk/thread.h"

namespace talk_base {

namespace {

std::atomic<std::uint64_t> stands_at = 0;  // 0 while no ManualClock exists
// The milliseconds that all earlier manual clocks have added to Time(). A negative value wraps around.
std::atomic<std::uint64_t> ahead = 0;

// Uses CLOCK_BOOTTIME because no user can set it, and because it continues while the device sleeps.
std::uint64_t RunningTime() {
    timespec since_start{};
    clock_gettime(CLOCK_BOOTTIME, &since_start);
    return static_cast<std::uint64_t>(since_start.tv_sec) * 1000 + since_start.tv_nsec / 1'000'000 + 1 + ahead;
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
