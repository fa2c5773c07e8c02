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

// What a test waited for did not come. Says what it was and what was heard instead.
class Unheard : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Between the server's thread and everybody else: the one lock over all records, the bell that calls the
// server's thread, and the waiting for what it will have recorded.
class Exchange {
public:
    explicit Exchange(std::chrono::milliseconds patience);
    ~Exchange();
    Exchange(const Exchange&) = delete;

    std::mutex& mutex() { return mutex_; }
    using Lock = std::unique_lock<std::mutex>;

    void ring();
    void hearBell();  // the server's thread, when bell() can be read
    int bell() const { return bell_; }

    void setServerThread(std::thread::id thread) { server_thread_ = thread; }
    bool onServerThread() const { return std::this_thread::get_id() == server_thread_; }

    void recorded() { recorded_.notify_all(); }
    // Returns when `ready` holds, asked under the lock; throws Unheard with the complaint when patience ends.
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
