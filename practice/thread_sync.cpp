/*
 * Blocks a thread other than the server's until a condition on the shared data holds, or throws
 * when the timeout ends, and wakes the server's thread through an eventfd.
 */
#include "practice/thread_sync.h"

#include <sys/eventfd.h>
#include <unistd.h>

#include <utility>

namespace practice {

ThreadSync::ThreadSync(std::chrono::milliseconds timeout)
    : wait_timeout_(timeout), wakeup_descriptor_(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {}

ThreadSync::~ThreadSync() { close(wakeup_descriptor_); }

void ThreadSync::wakeServerThread() { eventfd_write(wakeup_descriptor_, 1); }

void ThreadSync::clearWakeupSignal() {
    eventfd_t wakeup_count;
    // Reading resets the count to zero, so several wake-ups become one. With EFD_NONBLOCK the call
    // returns at once even if the count is already zero.
    eventfd_read(wakeup_descriptor_, &wakeup_count);
}

void ThreadSync::setTaskWhileWaiting(std::function<void()> task) {
    const std::lock_guard lock(mutex_);
    task_while_waiting_ = std::move(task);
}

void ThreadSync::waitUntil(Lock& lock, const std::function<bool()>& condition,
                           const std::function<std::string()>& describe_failure) {
    const auto end = std::chrono::steady_clock::now() + wait_timeout_;
    while (!condition()) {
        if (isOnServerThread())
            throw std::logic_error("a handler must not wait, because it runs on the server's only thread");
        if (std::chrono::steady_clock::now() >= end) throw ExpectationFailure(describe_failure());
        if (!task_while_waiting_) {
            records_changed_.wait_until(lock, end);
            continue;
        }
        // Copied under the lock, because setTaskWhileWaiting() can replace the task while the lock
        // is released for the call.
        const auto task = task_while_waiting_;
        lock.unlock();
        task();
        lock.lock();
        // Pauses for at most 1 ms, so that the task soon runs again.
        records_changed_.wait_for(lock, std::chrono::milliseconds(1), condition);
    }
}

}  // namespace practice
