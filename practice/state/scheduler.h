#pragma once

#include <cstdint>
#include <functional>
#include <map>

namespace practice {

using Millis = std::int64_t;  // milliseconds: a duration, or the time since 1970

constexpr Millis seconds(double count) { return static_cast<Millis>(count * 1000 + 0.5); }
constexpr std::int64_t wholeSeconds(Millis time) { return time / 1000; }
constexpr Millis one_day = seconds(24 * 60 * 60);

// The game's clock and its scheduled tasks. The clock moves only when runTasksUntil() is called.
class Scheduler {
public:
    explicit Scheduler(Millis start) : now_(start) {}

    Millis now() const { return now_; }
    void runAfter(Millis delay, std::function<void()> task);
    // Moves the clock forward and runs all tasks that are due. During a task, now() returns the time for which the task
    // was scheduled. Returns false if no task was due.
    bool runTasksUntil(Millis time);

private:
    Millis now_;
    std::multimap<Millis, std::function<void()>> tasks_;
};

}  // namespace practice
