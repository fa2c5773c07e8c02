#pragma once

#include <cstdint>
#include <utility>
#include <vector>

namespace practice {

// A random number generator. The same seed gives the same numbers with every compiler and library.
class RandomSource {
public:
    explicit RandomSource(std::uint64_t seed) : state_(seed) {}

    // Returns a number from `low` to `high`, including both.
    std::int64_t between(std::int64_t low, std::int64_t high) {
        return high <= low ? low : low + static_cast<std::int64_t>(next() % (high - low + 1));
    }
    bool trueWithProbability(double probability) { return between(0, 9999) < probability * 10000; }

    template <class Item>
    const Item& pickOne(const std::vector<Item>& items) {
        return items[between(0, items.size() - 1)];
    }

    template <class Item>
    void shuffle(std::vector<Item>& items) {
        for (auto left = items.size(); left > 1; --left) std::swap(items[left - 1], items[between(0, left - 1)]);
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
