/*
 * Checks that calls are counted separately for each name.
 */
#include "talk/spare/rate_limit.h"

#include <gtest/gtest.h>

#include "talk/clock.h"

TEST(RateLimit, RejectsTooManyCallsWithTheSameNameInATimeSpan) {
    talk_base::ManualClock clock;
    const auto allowed = [](const char* name) { return talk_base::VerifyRateLimit(name, 2, 10); };
    EXPECT_TRUE(allowed("a"));
    clock.Advance(5000);
    EXPECT_TRUE(allowed("a"));
    EXPECT_FALSE(allowed("a"));
    EXPECT_TRUE(allowed("b"));
    // Now 15 seconds after the first call, the span of 10 seconds is over.
    clock.Advance(10000);
    EXPECT_TRUE(allowed("a"));
}
