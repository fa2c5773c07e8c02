#include "platform/web/external_urls.h"

#include <gtest/gtest.h>

TEST(HostOfSecureUrl, ReturnsTheHostThatABrowserWouldContact) {
    EXPECT_EQ(quobi::hostOfSecureUrl("HTTPS://Quiz.test:8443/a@b"), "quiz.test");
    EXPECT_EQ(quobi::hostOfSecureUrl("https://evil.test\\@quiz.test/"), "evil.test");
    EXPECT_EQ(quobi::hostOfSecureUrl("https://quiz.test@evil.test/"), "evil.test");
    EXPECT_EQ(quobi::hostOfSecureUrl("http://quiz.test/"), "");
    EXPECT_EQ(quobi::hostOfSecureUrl("http://127.0.0.1:8080/page"), "127.0.0.1:8080");
    EXPECT_EQ(quobi::hostOfSecureUrl("http://127.0.0.1:80@evil.test/"), "");
}
