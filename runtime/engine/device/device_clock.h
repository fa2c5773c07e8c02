#pragma once

// The time of day, for countdowns, deadlines and stored times. Callable from every thread.
namespace engine {

// Seconds since 1970, with microseconds.
double currentTime();

// While one lives, the clock stands still and tests move it by hand. One at a time.
class TestClock {
public:
    explicit TestClock(double time = 1'700'000'000);
    ~TestClock();
    TestClock(const TestClock&) = delete;
    TestClock& operator=(const TestClock&) = delete;

    void set(double time);
    void advance(double seconds);
};

}  // namespace engine
