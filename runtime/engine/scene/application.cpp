#include "engine/scene/application.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <thread>

#include "engine/core/main_thread.h"
#include "engine/scene/director.h"

namespace engine {
namespace {

Application* the_application = nullptr;
std::atomic<bool> is_to_close = false;

constexpr float kLongestStep = 0.1f;

}  // namespace

Application::Application() { the_application = this; }

Application::~Application() {
    if (the_application == this) the_application = nullptr;
}

Application* Application::instance() { return the_application; }

void Application::close() { is_to_close = true; }

bool Application::run() {
    using Clock = std::chrono::steady_clock;
    constexpr auto interval = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(1.0 / 30));
    claimMainThread();
    auto last = Clock::now();
    auto next = last;
    while (true) {
        if (director().view()) director().view()->deliverInput();
        if (is_to_close.exchange(false)) director().close();
        const auto now = Clock::now();
        const float passed = std::min(kLongestStep, std::chrono::duration<float>(now - last).count());
        last = now;
        if (!director().step(director().startsAnew() ? 0 : passed)) break;
        // After a long step, the next step follows immediately. Missed steps are not made up for.
        next = std::max(next + interval, Clock::now());
        std::this_thread::sleep_until(next);
    }
    director().setView(nullptr);
    return !director().hasFailedToLaunch();
}

}  // namespace engine
