#include "controller/economy/balance.h"

#include <gtest/gtest.h>

#include <limits>

using roles::Balance;

namespace {

TEST(Balance, CountsAPendingChangeUntilTheServerAmountIncludesIt) {
    constexpr std::int64_t kMost = std::numeric_limits<std::int64_t>::max();
    const struct {
        const char* story;
        void (*happens)(Balance& coins);
        std::int64_t shown;
    } cases[] = {
        {"more is bid", [](Balance& coins) { coins.addPendingChange("bids", -400); }, 600},
        {"a purchase comes before the bids are collected", [](Balance& coins) { coins.setServerAmount(1500); }, 1200},
        {"the bids are collected, and nobody says what is left",
         [](Balance& coins) { coins.confirmPendingChange("bids"); }, 700},
        {"the bids are collected",
         [](Balance& coins) {
             coins.confirmPendingChange("bids");
             coins.setServerAmount(650);  // The server has also subtracted the ticket.
         },
         650},
        {"the table closes", [](Balance& coins) { coins.cancelPendingChange("bids"); }, 1000},
        {"the table closes once it has collected",
         [](Balance& coins) {
             coins.confirmPendingChange("bids");
             coins.cancelPendingChange("bids");
         },
         700},
        {"the first of two claims is paid",
         [](Balance& coins) {
             coins.addPendingChange("first", 500);
             coins.addPendingChange("second", 100);
             coins.confirmPendingChange("first");
             coins.setServerAmount(1500);
         },
         1300},
        {"a claim is paid before it is granted",
         [](Balance& coins) {
             coins.addPendingChange("claim", 500);
             coins.setServerAmount(1500);
             coins.confirmPendingChange("claim");
         },
         1200},
        {"something else is paid before a claim is granted",
         [](Balance& coins) {
             coins.addPendingChange("claim", 500);
             coins.setServerAmount(1100);
             coins.confirmPendingChange("claim");
         },
         1300},
        {"the line is cut during a claim",
         [](Balance& coins) {
             coins.addPendingChange("claim", 500);
             coins.cancelPendingChangesExcept("bids");
         },
         700},
        {"less is left than was bid", [](Balance& coins) { coins.setServerAmount(200); }, 0},
        {"a gift is beyond all numbers", [](Balance& coins) { coins.addPendingChange("gift", kMost); }, kMost},
    };
    for (const auto& [story, happens, shown] : cases) {
        SCOPED_TRACE(story);
        Balance coins;
        coins.setServerAmount(1000);
        coins.addPendingChange("bids", -300);
        happens(coins);
        EXPECT_EQ(coins.displayedAmount(), shown);
    }
}

}  // namespace
