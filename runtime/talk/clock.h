#pragma once

#include <cstdint>

namespace talk_base {

// Returns the milliseconds of a clock that never goes back and never returns 0. Threads use it for delayed messages,
// and tasks for their timeouts.
std::uint64_t Time();

// Stops the clock of Time() as long as this object exists, so that a test can advance it by hand. Advance wakes every
// Thread, which then handles everything that has become due. Sockets still work in real time. Create only one
// ManualClock at a time. After its destruction, the clock continues from the time that it has reached.
//
// Advance moves the clock in a single step. For example, if a handler posts its message again every 5 s, Advance(30000)
// makes it handle the message only once.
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
