#pragma once

#include <chrono>
#include <thread>

// Calls `step` until the condition holds. Use it to wait for another thread or program. Returns false after one minute,
// which happens only when a test fails.
template <class Condition, class Step>
[[nodiscard]] bool stepUntil(Condition condition, Step step) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    for (; !condition(); std::this_thread::sleep_for(std::chrono::microseconds(200))) {
        if (std::chrono::steady_clock::now() > end) return false;
        step();
    }
    return true;
}
