/*
 * Lets other threads work in step with the server's thread. ring() raises a counter that the
 * server's thread can watch through the bell's descriptor, and await() sleeps until its condition
 * holds, woken by recorded() or stopped by the time limit.
 */
#include "practice/exchange.h"

#include <sys/eventfd.h>
#include <unistd.h>

#include <utility>

namespace practice {

Exchange::Exchange(std::chrono::milliseconds patience)
    : patience_(patience), bell_(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {}

Exchange::~Exchange() { close(bell_); }

void Exchange::ring() { eventfd_write(bell_, 1); }

void Exchange::hearBell() {
    eventfd_t rings;
    // One read resets the counter to zero, however often it was rung.
    eventfd_read(bell_, &rings);
}

void Exchange::setMeanwhile(std::function<void()> work) {
    const std::lock_guard lock(mutex_);
    meanwhile_ = std::move(work);
}

void Exchange::await(Lock& lock, const std::function<bool()>& ready, const std::function<std::string()>& complaint) {
    const auto end = std::chrono::steady_clock::now() + patience_;
    while (!ready()) {
        if (onServerThread()) throw std::logic_error("a rule must answer at once: the server has no other thread");
        if (std::chrono::steady_clock::now() >= end) throw Unheard(complaint());
        if (!meanwhile_) {
            recorded_.wait_until(lock, end);
            continue;
        }
        // Copied under the lock, because setMeanwhile() may replace the function while it runs
        // unlocked.
        const auto work = meanwhile_;
        lock.unlock();
        work();
        lock.lock();
        recorded_.wait_for(lock, std::chrono::milliseconds(1), ready);
    }
}

}  // namespace practice
