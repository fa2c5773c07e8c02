/*
 * Checks the amount of coins that is displayed while the server has yet to settle bids and
 * rewards. A table lists the cases, and one loop runs them. Each case gets a new Balance, changes
 * it through its own function and compares the result.
 */
#include "controller/economy/balance.h"

#include <gtest/gtest.h>

#include <limits>

using roles::Balance;

namespace {

TEST(Balance, IncludesPendingBidsAndRewardsUntilTheServerSendsTheNewAmount) {
    // As a constant it can be used in the lambda of the last case without a capture. With a
    // capture, the lambda would not convert to the plain function pointer below.
    constexpr std::int64_t kMost = std::numeric_limits<std::int64_t>::max();
    const struct {
        const char* name;
        void (*changeBalance)(Balance& coins);
        // Each case starts at 1000 - 300 = 700. A further change under the same name replaces the
        // earlier one, so raising the bids to 400 gives 1000 - 400 = 600, not 300.
        std::int64_t expectedAmount;
    } cases[] = {
        {"the player bids more", [](Balance& coins) { coins.addPendingChange("bids", -400); }, 600},
        {"the server pays a purchase before it collects the bids", [](Balance& coins) { coins.setServerAmount(1500); },
         1200},
        {"the server collects the bids, but does not send the new amount yet",
         [](Balance& coins) { coins.confirmPendingChange("bids"); }, 700},
        {"the server collects the bids and sends the new amount",
         [](Balance& coins) {
             coins.confirmPendingChange("bids");
             // A confirmed change is dropped once a new amount arrives. Otherwise 350 would be
             // displayed.
             coins.setServerAmount(650);  // The server has also subtracted the ticket.
         },
         650},
        {"the table closes before the server collects the bids",
         [](Balance& coins) { coins.cancelPendingChange("bids"); }, 1000},
        {"the table closes after the server has collected the bids",
         [](Balance& coins) {
             coins.confirmPendingChange("bids");
             coins.cancelPendingChange("bids");
         },
         700},
        {"the server pays the first of two claims",
         [](Balance& coins) {
             coins.addPendingChange("first", 500);
             coins.addPendingChange("second", 100);
             coins.confirmPendingChange("first");
             // Only the confirmed claim is settled by this amount: 1500 - 300 + 100 = 1300.
             coins.setServerAmount(1500);
         },
         1300},
        {"the server pays a claim before it confirms it",
         [](Balance& coins) {
             coins.addPendingChange("claim", 500);
             coins.setServerAmount(1500);
             // The rise from 1000 to 1500 already contains the claim, which must not count twice:
             // 1500 - 300 = 1200.
             coins.confirmPendingChange("claim");
         },
         1200},
        {"the server pays another reward before it confirms a claim",
         [](Balance& coins) {
             coins.addPendingChange("claim", 500);
             coins.setServerAmount(1100);
             // A rise of 100 does not cover the claim of 500, so the claim still counts: 1100 -
             // 300 + 500 = 1300.
             coins.confirmPendingChange("claim");
         },
         1300},
        {"the connection is lost during a claim",
         [](Balance& coins) {
             coins.addPendingChange("claim", 500);
             coins.cancelPendingChangesExcept("bids");
         },
         700},
        {"the bids exceed the server amount", [](Balance& coins) { coins.setServerAmount(200); }, 0},
        {"a gift exceeds the largest number", [](Balance& coins) { coins.addPendingChange("gift", kMost); }, kMost},
    };
    for (const auto& [name, changeBalance, expectedAmount] : cases) {
        // Names the case in the message of a failure, since all cases share one EXPECT_EQ.
        SCOPED_TRACE(name);
        Balance coins;
        coins.setServerAmount(1000);
        coins.addPendingChange("bids", -300);
        changeBalance(coins);
        EXPECT_EQ(coins.displayedAmount(), expectedAmount);
    }
}

}  // namespace
