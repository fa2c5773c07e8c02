#include "controller/economy/balance.h"

#include <gtest/gtest.h>

#include <limits>

using roles::Balance;

namespace {

TEST(Balance, AnAdvanceCountsUntilTheFigureIncludesItOrItsCauseIsGone) {
    constexpr std::int64_t kMost = std::numeric_limits<std::int64_t>::max();
    const struct {
        const char* story;
        void (*happens)(Balance& coins);
        std::int64_t shown;
    } cases[] = {
        {"more is bid", [](Balance& coins) { coins.advance("bids", -400); }, 600},
        {"a purchase comes before the bids are collected", [](Balance& coins) { coins.setFigure(1500); }, 1200},
        {"the bids are collected, and nobody says what is left", [](Balance& coins) { coins.settle("bids"); }, 700},
        {"the bids are collected",
         [](Balance& coins) {
             coins.settle("bids");
             coins.setFigure(650);  // The server has also subtracted the ticket.
         },
         650},
        {"the table closes", [](Balance& coins) { coins.withdraw("bids"); }, 1000},
        {"the table closes once it has collected",
         [](Balance& coins) {
             coins.settle("bids");
             coins.withdraw("bids");
         },
         700},
        {"the first of two claims is paid",
         [](Balance& coins) {
             coins.advance("first", 500);
             coins.advance("second", 100);
             coins.settle("first");
             coins.setFigure(1500);
         },
         1300},
        {"a claim is paid before it is granted",
         [](Balance& coins) {
             coins.advance("claim", 500);
             coins.setFigure(1500);
             coins.settle("claim");
         },
         1200},
        {"something else is paid before a claim is granted",
         [](Balance& coins) {
             coins.advance("claim", 500);
             coins.setFigure(1100);
             coins.settle("claim");
         },
         1300},
        {"the line is cut during a claim",
         [](Balance& coins) {
             coins.advance("claim", 500);
             coins.withdrawAllBut("bids");
         },
         700},
        {"less is left than was bid", [](Balance& coins) { coins.setFigure(200); }, 0},
        {"a gift is beyond all numbers", [](Balance& coins) { coins.advance("gift", kMost); }, kMost},
    };
    for (const auto& [story, happens, shown] : cases) {
        SCOPED_TRACE(story);
        Balance coins;
        coins.setFigure(1000);
        coins.advance("bids", -300);
        happens(coins);
        EXPECT_EQ(coins.shown(), shown);
    }
}

}  // namespace
