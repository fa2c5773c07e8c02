#pragma once

#include <algorithm>
#include <chrono>
#include <functional>
#include <vector>

#include "world/game_world.h"

namespace bench {

// Runs the action and returns the times of all its frames in milliseconds, the shortest first. Each frame includes a
// call of `finish`.
inline std::vector<double> timesOfFrames(
    GameWorld& world, const std::function<void()>& meanwhile, const std::function<void()>& finish = [] {}) {
    using Clock = std::chrono::steady_clock;
    std::vector<double> times;
    world.aroundFrames([&](const std::function<void()>& makeFrame) {
        const auto start = Clock::now();
        makeFrame();
        finish();
        times.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
    });
    meanwhile();
    world.aroundFrames(nullptr);
    std::ranges::sort(times);
    return times;
}

}  // namespace bench
