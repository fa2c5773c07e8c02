#include "platform/device/game_helper.h"

#include <gtest/gtest.h>

#include "platform/spare/call_tracker.h"
#include "platform/spare/game_helper_extras.h"
#include "world.h"

namespace {

TEST(GameHelper, ShortensTextsWithoutSplittingCharacters) {
    const auto* helper = GameHelper::getInstance();
    const struct {
        const char* text;
        int limit;
        const char* shortened;
    } names[] = {
        {"abcdefghijklmn", 12, "abcdefghij.."},
        {"abcdefghijkl", 12, "abcdefghijkl"},
        {"éééééééééééé", 12, "éééééééééééé"},
        {"🎉🎉🎉🎉", 3, "🎉.."},
        {"abc", 2, ".."},
        {"abc", 1, "abc.."},
        {"", 5, ""},
        {"Zo\xEB the first", 5, "Zo\uFFFD.."},
        {"\xF0\x9F", 12, "\uFFFD"},
    };
    for (const auto& [text, limit, shortened] : names) {
        EXPECT_EQ(helper->getTrimmedStringWithRange(text, limit), shortened) << text << " " << limit;
    }

    const struct {
        const char* text;
        const char* shortened;
    } messages[] = {
        {"", ""},
        {"hello world", " hello world"},
        {"abcdefghijklmn end", " abcdefghij.. end"},
        {"abcdefghijklmn", " abcdefghijklmn"},
        {"éééééééééééé  won ", " éééééééééééé  won "},
        {"maintenance.\n\nPlease wait", " maintenance.\n\nPlease wait"},
        {"abcdefghijklmn\nabcdefghijklmn end", " abcdefghijklmn\nabcdefghij.. end"},
        {"今晚十点服务器将进行维护。\n请稍后再试。", " 今晚十点服务器将进行维护。\n请稍后再试。"},
        {"Zo\xEB won", " Zo\uFFFD won"},
    };
    for (const auto& [text, shortened] : messages) {
        EXPECT_EQ(helper->trimWordsInStringToLength(text, 12), shortened) << text;
    }
}

TEST(GameHelper, ReplacesTextsAndRecognizesDeepLinks) {
    const auto* helper = GameHelper::getInstance();
    std::string amount = "1.5 US Lakh US";
    EXPECT_TRUE(helper->replace(amount, "US", ""));
    EXPECT_EQ(amount, "1.5  Lakh US");
    EXPECT_FALSE(helper->replace(amount, "Crore", "x"));
    EXPECT_EQ(amount, "1.5  Lakh US");

    EXPECT_TRUE(helper->isDeepLinkUrl("see intent://x"));
    EXPECT_TRUE(helper->isDeepLinkUrl("quobiyarvel://x"));
    EXPECT_FALSE(helper->isDeepLinkUrl("QUOBIYARVEL://x"));
    EXPECT_TRUE(helper->checkIfStringEmptyOrWithOnlyWhiteSpace(" \t\r\n"));
    EXPECT_FALSE(helper->checkIfStringEmptyOrWithOnlyWhiteSpace("é"));
    EXPECT_TRUE(checkIfUTF("plain"));
    EXPECT_FALSE(checkIfUTF("é"));
}

TEST(GameHelper, ScreenshotFailsWithoutAScene) {
    const World world;
    std::string result;
    captureScreenshot([&](bool saved, const std::string& path) { result = (saved ? "saved " : "failed ") + path; },
                      "screen.png");
    EXPECT_EQ(result, "");
    World::step();
    EXPECT_EQ(result, "failed " + World::path("screen.png"));
}

struct CallStateListener : CallTrackerListener {
    quobi::CallTracker* trackerToLeave = nullptr;
    int notificationCount = 0;
    void onCallStateChange(QbCallState) override {
        ++notificationCount;
        if (trackerToLeave) trackerToLeave->removeListener(this);
    }
};

TEST(CallTracker, ReportsEachPhoneCallStateOnceToEachListener) {
    quobi::CallTracker tracker;
    CallStateListener first, second;
    for (CallStateListener* listener : {&first, &second, &first}) tracker.addListener(listener);
    tracker.addListener(nullptr);
    first.trackerToLeave = &tracker;
    tracker.onCallStateChange(QbCallState::Incoming);
    tracker.onCallStateChange(QbCallState::Disconnected);
    EXPECT_EQ(first.notificationCount, 1);
    EXPECT_EQ(second.notificationCount, 2);
}

}  // namespace
