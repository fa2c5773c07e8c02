/*
 * Keeps the queue of posted functions and the id of the main thread. A mutex guards the queue,
 * while the id is atomic, so threads can compare themselves with it without locking.
 */
#include "engine/core/main_thread.h"

#include <atomic>
#include <mutex>
#include <thread>

namespace engine {
namespace {

struct Queue {
    std::mutex mutex;
    std::vector<std::unique_ptr<PostedFunction>> functions;
};

// Never destroyed, because other threads may post functions until the process ends.
Queue& queue() {
    static auto* queue = new Queue;
    return *queue;
}

// Until claimMainThread is called, this id matches no running thread and isMainThread returns
// false.
std::atomic<std::thread::id> mainThreadId;

}  // namespace

void post(std::unique_ptr<PostedFunction> function) {
    const std::lock_guard lock(queue().mutex);
    queue().functions.push_back(std::move(function));
}

std::vector<std::unique_ptr<PostedFunction>> takePostedFunctions() {
    const std::lock_guard lock(queue().mutex);
    // Taking the whole queue lets the caller run the functions without the lock, so they may call
    // post themselves.
    return std::exchange(queue().functions, {});
}

bool hasPostedFunctions() {
    const std::lock_guard lock(queue().mutex);
    return !queue().functions.empty();
}

void claimMainThread() { mainThreadId = std::this_thread::get_id(); }

bool isMainThread() { return mainThreadId.load() == std::this_thread::get_id(); }

}  // namespace engine
