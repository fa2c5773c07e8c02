#pragma once

#include <algorithm>
#include <chrono>
#include <functional>
#include <vector>

#include "world/game_world.h"

namespace bench {

// Runs the action and returns the times of all its frames in milliseconds, the shortest first. Each frame includes a
// call of `finish`.
inline std::vector<double> measureFrames(
    GameWorld& world, const std::function<void()>& action, const std::function<void()>& finish = [] {}) {
    using Clock = std::chrono::steady_clock;
    std::vector<double> times;
    world.setFrameWrapper([&](const std::function<void()>& makeFrame) {
        const auto start = Clock::now();
        makeFrame();
        finish();
        times.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
    });
    action();
    world.setFrameWrapper(nullptr);
    std::ranges::sort(times);
    return times;
}

}  // namespace bench
