/*
 * Checks which part of a text counts as a number, and that values outside the range of the result
 * type become its nearest limit.
 */
#include "platform/text/read_number.h"

#include <gtest/gtest.h>

TEST(ReadNumber, ReadsALeadingNumberAndLimitsItToTheRangeOfItsType) {
    const struct {
        const char* text;
        std::int64_t number;
    } cases[] = {
        {"42", 42},
        {" \t-7 coins", -7},
        {"+3", 3},
        {"12.9", 12},
        {"007", 7},
        {"", 0},
        {"none", 0},
        {"+-5", 0},
        {"- 5", 0},
        {"9223372036854775808", INT64_MAX},
        {"-99999999999999999999", INT64_MIN},
    };
    for (const auto& each : cases) EXPECT_EQ(quobi::readNumber<std::int64_t>(each.text), each.number) << each.text;
    // Without a type argument the limits are those of a 32-bit integer.
    EXPECT_EQ(quobi::readNumber("3000000000"), INT32_MAX);
    EXPECT_EQ(quobi::readNumber("-3000000000"), INT32_MIN);
    EXPECT_EQ(quobi::readNumber<unsigned>("-1"), 0);
}
