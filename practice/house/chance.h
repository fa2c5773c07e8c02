#pragma once

#include <cstdint>
#include <utility>
#include <vector>

namespace practice {

// A random number generator. The same seed gives the same numbers with every compiler and library.
class Chance {
public:
    explicit Chance(std::uint64_t seed) : state_(seed) {}

    // Returns a number from `low` to `high`, including both.
    std::int64_t between(std::int64_t low, std::int64_t high) {
        return high <= low ? low : low + static_cast<std::int64_t>(next() % (high - low + 1));
    }
    bool happens(double likelihood) { return between(0, 9999) < likelihood * 10000; }

    template <class Thing>
    const Thing& oneOf(const std::vector<Thing>& things) {
        return things[between(0, things.size() - 1)];
    }

    template <class Thing>
    void shuffle(std::vector<Thing>& things) {
        for (auto left = things.size(); left > 1; --left) std::swap(things[left - 1], things[between(0, left - 1)]);
    }

private:
    // This is the SplitMix64 algorithm.
    std::uint64_t next() {
        auto mixed = state_ += 0x9e3779b97f4a7c15;
        mixed = (mixed ^ (mixed >> 30)) * 0xbf58476d1ce4e5b9;
        mixed = (mixed ^ (mixed >> 27)) * 0x94d049bb133111eb;
        return mixed ^ (mixed >> 31);
    }

    std::uint64_t state_;
};

}  // namespace practice
