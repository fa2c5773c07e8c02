#pragma once

#include <chrono>
#include <thread>

// For what another thread or program does in its own time: repeats the step until the condition holds. False after a
// minute, which passes only when a test fails.
template <class Condition, class Step>
[[nodiscard]] bool stepUntil(Condition condition, Step step) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    for (; !condition(); std::this_thread::sleep_for(std::chrono::microseconds(200))) {
        if (std::chrono::steady_clock::now() > end) return false;
        step();
    }
    return true;
}
