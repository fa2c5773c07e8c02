/*
 * Checks that the host is read as a browser reads it, and that unencrypted addresses are refused
 * except on the local machine, whose port is kept.
 */
#include "platform/web/web_address.h"

#include <gtest/gtest.h>

TEST(WebAddress, NamesTheHostThatABrowserWouldAsk) {
    EXPECT_EQ(quobi::secureHostOf("HTTPS://Quiz.test:8443/a@b"), "quiz.test");
    EXPECT_EQ(quobi::secureHostOf("https://evil.test\\@quiz.test/"), "evil.test");
    EXPECT_EQ(quobi::secureHostOf("https://quiz.test@evil.test/"), "evil.test");
    EXPECT_EQ(quobi::secureHostOf("http://quiz.test/"), "");
    EXPECT_EQ(quobi::secureHostOf("http://127.0.0.1:8080/page"), "127.0.0.1:8080");
    EXPECT_EQ(quobi::secureHostOf("http://127.0.0.1:80@evil.test/"), "");
}
