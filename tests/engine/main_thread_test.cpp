/*
 * Checks that functions posted from another thread run once and in posting order, and that one
 * posted by a running function waits for the next take.
 */
#include "engine/core/main_thread.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

void runPosted() {
    for (auto& function : engine::takePostedFunctions()) function->run();
}

TEST(MainThread, RunsPostedFunctionsOnceAndInOrder) {
    std::vector<int> calls;
    std::thread([&] {
        for (int i = 0; i < 3; ++i) {
            // The unique_ptr makes the lambda move-only, so posting must work without copying.
            engine::performOnMainThread([&calls, record = std::make_unique<int>(i)] { calls.push_back(*record); });
        }
    }).join();
    engine::performOnMainThread([&] { engine::performOnMainThread([&] { calls.push_back(9); }); });

    runPosted();
    EXPECT_EQ(calls, (std::vector{0, 1, 2})) << "functions that are posted meanwhile must wait for the next step";
    runPosted();
    runPosted();
    EXPECT_EQ(calls, (std::vector{0, 1, 2, 9}));
}

}  // namespace
