#include "talk/clock.h"

#include <time.h>

#include <atomic>

#include "talk/thread.h"

namespace talk_base {

namespace {

std::atomic<std::uint64_t> frozen_time = 0;  // 0 while no ManualClock exists
// The milliseconds that all earlier manual clocks have added to Time(). A negative value wraps around.
std::atomic<std::uint64_t> clock_offset = 0;

// Uses CLOCK_BOOTTIME because no user can set it, and because it continues while the device sleeps.
std::uint64_t UnfrozenTime() {
    timespec since_start{};
    clock_gettime(CLOCK_BOOTTIME, &since_start);
    return static_cast<std::uint64_t>(since_start.tv_sec) * 1000 + since_start.tv_nsec / 1'000'000 + 1 + clock_offset;
}

}  // namespace

std::uint64_t Time() {
    const std::uint64_t frozen = frozen_time;
    return frozen != 0 ? frozen : UnfrozenTime();
}

ManualClock::ManualClock() {
    frozen_time = UnfrozenTime();
    Thread::WakeAllThreads();
}

ManualClock::~ManualClock() {
    clock_offset += frozen_time - UnfrozenTime();
    frozen_time = 0;
    Thread::WakeAllThreads();
}

void ManualClock::Advance(std::uint64_t milliseconds) {
    frozen_time += milliseconds;
    Thread::WakeAllThreads();
}

bool ManualClock::IsInstalled() { return frozen_time != 0; }

}  // namespace talk_base
