#pragma once

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <stdexcept>
#include <string>
#include <thread>

namespace practice {

// Thrown when something that a test expects has not happened.
class ExpectationFailure : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Synchronizes the server's thread with all other threads. The mutex protects the data that the threads share. Other
// threads can wake the server's thread, and can wait until the shared data changes.
class ThreadSync {
public:
    explicit ThreadSync(std::chrono::milliseconds timeout);
    ~ThreadSync();
    ThreadSync(const ThreadSync&) = delete;

    std::mutex& mutex() { return mutex_; }
    using Lock = std::unique_lock<std::mutex>;

    void wakeServerThread();
    void clearWakeupSignal();  // Call this on the server's thread when wakeupDescriptor() is readable.
    int wakeupDescriptor() const { return wakeup_descriptor_; }

    void setServerThread(std::thread::id thread) { server_thread_ = thread; }
    bool isOnServerThread() const { return std::this_thread::get_id() == server_thread_; }

    void notifyWaiters() { records_changed_.notify_all(); }
    // Waits until `condition` returns true. The lock is held while `condition` runs. After the timeout, throws an
    // ExpectationFailure with the text of `describe_failure`.
    void waitUntil(Lock& lock, const std::function<bool()>& condition,
                   const std::function<std::string()>& describe_failure);
    void setTaskWhileWaiting(std::function<void()> task);

private:
    const std::chrono::milliseconds wait_timeout_;
    const int wakeup_descriptor_;
    std::mutex mutex_;
    std::condition_variable records_changed_;
    std::function<void()> task_while_waiting_;
    std::atomic<std::thread::id> server_thread_;
};

}  // namespace practice
