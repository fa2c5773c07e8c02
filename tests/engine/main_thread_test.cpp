#include "engine/core/main_thread.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

void runPosted() {
    for (auto& function : engine::takePostedFunctions()) function->run();
}

TEST(MainThread, RunsPostedFunctionsOnceAndInOrder) {
    std::vector<int> heard;
    std::thread([&] {
        for (int i = 0; i < 3; ++i) {
            engine::performOnMainThread([&heard, record = std::make_unique<int>(i)] { heard.push_back(*record); });
        }
    }).join();
    engine::performOnMainThread([&] { engine::performOnMainThread([&] { heard.push_back(9); }); });

    runPosted();
    EXPECT_EQ(heard, (std::vector{0, 1, 2})) << "what is posted while running waits for the next step";
    runPosted();
    runPosted();
    EXPECT_EQ(heard, (std::vector{0, 1, 2, 9}));
}

}  // namespace
