#pragma once

// The time of day, for countdowns, deadlines and stored times. Callable from every thread.
namespace engine {

// Returns the seconds since 1970, with a resolution of microseconds.
double unixTime();

// While a TestClock exists, unixTime() returns the time of this clock. Only one may exist at a time.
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
