#include "platform/web/web_address.h"

#include <gtest/gtest.h>

TEST(WebAddress, NamesTheHostThatABrowserWouldAsk) {
    EXPECT_EQ(quobi::secureHostOf("HTTPS://Quiz.test:8443/a@b"), "quiz.test");
    EXPECT_EQ(quobi::secureHostOf("https://evil.test\\@quiz.test/"), "evil.test");
    EXPECT_EQ(quobi::secureHostOf("https://quiz.test@evil.test/"), "evil.test");
    EXPECT_EQ(quobi::secureHostOf("http://quiz.test/"), "");
}
