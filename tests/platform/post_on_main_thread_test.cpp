/*
 * Posts results from a second thread and checks that their callbacks run in the order of posting
 * when the main thread steps the world. Joining the thread before the step leaves everything
 * queued, so the test can read the results without a race.
 */
#include "platform/threads/post_on_main_thread.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <thread>

#include "world.h"

namespace {

struct Reply {
    int coins;
};

// Posts results to the main thread, as a task on another thread does.
class Task : public buzz::PostOnMainThread {
public:
    std::function<void(bool, std::unique_ptr<Reply>)> onDone;
    std::function<void(std::unique_ptr<Reply>)> onPush;
    std::function<void(const std::string&)> onLocation;

    void postResults() {
        PostToMain(onDone, true, std::make_unique<Reply>(7));
        PostToMain(onDone, false, nullptr);
        PostToMain(onPush, std::make_unique<Reply>(8));
        PostToMain(onLocation, "Lisbon");
        // Posted last, so the callback is cleared on the main thread after both results have used
        // it.
        PostToMain([this] { onDone = {}; });
    }
};

TEST(PostOnMainThread, PassesTheResultsOfAnotherThreadToTheirCallbacksInOrder) {
    std::string results;
    Task task;
    task.onDone = [&](bool success, std::unique_ptr<Reply> reply) {
        results += success ? std::to_string(reply->coins) : reply ? "?" : "failed";
        results += ' ';
    };
    task.onLocation = [&](const std::string& name) { results += name; };
    std::thread([&] { task.postResults(); }).join();
    EXPECT_EQ(results, "");
    World::step();
    EXPECT_EQ(results, "7 failed Lisbon") << "the push has no callback, so nothing was posted";
    EXPECT_FALSE(task.onDone);
}

}  // namespace
