#pragma once

#include <cstdint>

namespace talk_base {

// Milliseconds of a clock that never goes back and is never 0. Every time-out, delayed message and countdown reads it.
std::uint64_t Time();

// While it lives, Time() stands still until a test advances it; then every library thread wakes and runs what has
// become due. Sockets stay real. One at a time; make it before the threads it shall drive. When it ends, the clock
// runs on from where it stands.
//
// Advance moves in one leap: a message that posts itself again every 5 s runs once after Advance(30000).
class ManualClock {
public:
    ManualClock();
    ~ManualClock();
    ManualClock(const ManualClock&) = delete;
    ManualClock& operator=(const ManualClock&) = delete;

    void Advance(std::uint64_t milliseconds);

    static bool IsInstalled();
};

}  // namespace talk_base
