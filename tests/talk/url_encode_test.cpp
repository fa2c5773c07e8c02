/*
 * Checks which bytes UrlEncodeString leaves alone and that a space becomes a plus.
 */
#include "talk/url_encode.h"

#include <gtest/gtest.h>

TEST(UrlEncode, EscapesCharactersThatAQueryCannotContain) {
    EXPECT_EQ(talk_base::UrlEncodeString("Az09-_.!~*'()"), "Az09-_.!~*'()");
    EXPECT_EQ(talk_base::UrlEncodeString("a b&c=d/\xC3\xA9%"), "a+b%26c%3Dd%2F%C3%A9%25");
}
