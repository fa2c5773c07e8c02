/*
 * Registers the application instance and runs the loop that drives the director. Each pass handles
 * input, then a close request, then one step, and sleeps until the next is due.
 */
#include "engine/scene/application.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <thread>

#include "engine/core/main_thread.h"
#include "engine/scene/director.h"

namespace engine {
namespace {

Application* theApplication = nullptr;
std::atomic<bool> isCloseRequested = false;

constexpr float kMaxStepSeconds = 0.1f;

}  // namespace

Application::Application() { theApplication = this; }

Application::~Application() {
    // A newer instance may have registered itself since, and must stay registered.
    if (theApplication == this) theApplication = nullptr;
}

Application* Application::instance() { return theApplication; }

void Application::close() { isCloseRequested = true; }

bool Application::run() {
    using Clock = std::chrono::steady_clock;
    constexpr auto interval = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(1.0 / 30));
    claimMainThread();
    auto last = Clock::now();
    auto next = last;
    while (true) {
        if (director().view()) director().view()->processInput();
        // Reads and clears the flag in one operation, so a request from another thread is handled
        // once, here on the main thread.
        if (isCloseRequested.exchange(false)) director().closeApplication();
        const auto now = Clock::now();
        // After a stall of 2 seconds, timers and actions advance by 0.1 seconds only.
        const float passed = std::min(kMaxStepSeconds, std::chrono::duration<float>(now - last).count());
        last = now;
        if (!director().step(director().consumeRestart() ? 0 : passed)) break;
        // After a long step, the next step follows immediately. Missed steps are not made up for.
        next = std::max(next + interval, Clock::now());
        std::this_thread::sleep_until(next);
    }
    director().setView(nullptr);
    return !director().hasFailedToLaunch();
}

}  // namespace engine
