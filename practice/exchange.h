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

// Thrown when something that a test waits for does not happen. The message describes what was expected and which
// stanzas were received.
class Unheard : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Synchronizes the server's thread with all other threads. The mutex protects the data that the threads share. Other
// threads can wake the server's thread, and can wait until the shared data changes.
class Exchange {
public:
    explicit Exchange(std::chrono::milliseconds patience);
    ~Exchange();
    Exchange(const Exchange&) = delete;

    std::mutex& mutex() { return mutex_; }
    using Lock = std::unique_lock<std::mutex>;

    void ring();
    void hearBell();  // Call this on the server's thread when wakeupDescriptor() is readable.
    int bell() const { return bell_; }

    void setServerThread(std::thread::id thread) { server_thread_ = thread; }
    bool onServerThread() const { return std::this_thread::get_id() == server_thread_; }

    void recorded() { recorded_.notify_all(); }
    // Waits until `condition` returns true. The lock is held while `condition` runs. After the timeout, throws an
    // ExpectationFailure with the text of `describe_failure`.
    void await(Lock& lock, const std::function<bool()>& ready, const std::function<std::string()>& complaint);
    void setMeanwhile(std::function<void()> work);

private:
    const std::chrono::milliseconds patience_;
    const int bell_;
    std::mutex mutex_;
    std::condition_variable recorded_;
    std::function<void()> meanwhile_;
    std::atomic<std::thread::id> server_thread_;
};

}  // namespace practice
