#pragma once

#include <cstdint>
#include <functional>
#include <map>

namespace practice {

using Millis = std::int64_t;  // a span, or a moment counted from 1970

constexpr Millis seconds(double count) { return static_cast<Millis>(count * 1000 + 0.5); }
constexpr std::int64_t wholeSeconds(Millis time) { return time / 1000; }
constexpr Millis one_day = seconds(24 * 60 * 60);

// The game's clock, which only moves when it is told to, and what is to happen at which time.
class Agenda {
public:
    explicit Agenda(Millis start) : now_(start) {}

    Millis now() const { return now_; }
    void after(Millis delay, std::function<void()> deed);
    // Does what is due, each thing at its own time. False when there was nothing.
    bool advanceTo(Millis time);

private:
    Millis now_;
    std::multimap<Millis, std::function<void()>> deeds_;
};

}  // namespace practice
