/*
 * Drives the two Google handlers against the simulated phone. A test scripts plug-in replies with
 * setAnswer, calls a handler, and compares the strings that its callbacks have recorded. Login and
 * list results arrive only while the phone is being processed, so takeEvents comes before checks
 * that depend on a reply.
 */
#include "sdk/google_play_games_handler.h"
#include "sdk/spare/google_login_handler.h"
#include "sdk_test.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class GooglePlayGamesTest : public SdkTest {
protected:
    auto makeLoginRecorder(const std::string& label) {
        // The label is copied into the callback, because the caller's temporary string is gone by
        // the time the phone replies.
        return [=, this](bool success) { recordEvent(label + (success ? " in" : " not in")); };
    }
    void loadAchievements(GooglePlayGamesHandler& google) {
        google.loadAllAchievements([this](bool success, GooglePlayGamesHandler::Achievements achievements) {
            std::string text = success ? "loaded" : "not loaded";
            for (const auto& [id, unlocked] : achievements) text += " " + id + (unlocked ? "+" : "-");
            recordEvent(text);
        });
    }
};

TEST_F(GooglePlayGamesTest, SignsInAndUnlocksAchievements) {
    phone_.setAnswer("GooglePlayGameLoginManager.getUserId", "anna");
    phone_.setAnswer("GooglePlayGameLoginManager.getOAuthId", "token");
    GooglePlayGamesHandler google;
    // This must have no effect: the list loaded further down holds "winner" alone.
    google.unlockAnAchievement("not signed in");
    google.login(makeLoginRecorder("first"));
    // Starts before the first reply is processed, so this callback takes the place of the first
    // one.
    google.login(makeLoginRecorder("second"));
    EXPECT_THAT(takeEvents(), ElementsAre("second in")) << "each callback gets one result at most";
    EXPECT_EQ(google.getUserId() + " " + google.getOAuthId(), "anna token");
    EXPECT_TRUE(google.isLoggedIn());

    google.unlockAnAchievement("winner");
    loadAchievements(google);
    EXPECT_THAT(takeEvents(), ElementsAre("loaded winner+"));
    google.logout();
    phone_.processUntilIdle();
    EXPECT_FALSE(google.isLoggedIn());
}

TEST_F(GooglePlayGamesTest, TreatsInvalidAchievementListsAsEmptyAndReportsAFailedLogin) {
    phone_.setAnswer("GooglePlayGameLoginManager.login", "1");
    GooglePlayGamesHandler google;
    google.login(makeLoginRecorder("anna"));
    loadAchievements(google);
    EXPECT_THAT(takeEvents(), ElementsAre("anna not in", "not loaded"));
    // With a duplicate key the first value counts, so a stays unlocked. The string "true" unlocks,
    // while the bare true of c does not. The other three answers still report success, with an
    // empty list.
    for (const char* answer : {R"(15 {"a":"true","b":"false","c":true,"a":"false"})", "15 {}", "15 [", "15 [1]"}) {
        phone_.setAnswer("GooglePlayGameLoginManager.loadAllAchievements", answer);
        loadAchievements(google);
        // Delivers this reply before the next answer is set, so the four requests cannot overlap.
        phone_.processUntilIdle();
    }
    EXPECT_THAT(takeEvents(), ElementsAre("loaded a+ b- c-", "loaded", "loaded", "loaded"));
}

TEST_F(GooglePlayGamesTest, DoesNotSignInWithoutThePlugIn) {
    const WithoutJava none;
    const FullLogRecorder log;
    GooglePlayGamesHandler google;
    google.login(makeLoginRecorder("anna"));
    EXPECT_TRUE(log.contains("not able to initiate protocol"));
    EXPECT_FALSE(google.isLoggedIn());
    EXPECT_EQ(google.getOAuthId(), "");
    google.unlockAnAchievement("winner");
    EXPECT_TRUE(log.contains(" Error in loading plugin"));
    EXPECT_THAT(takeEvents(), IsEmpty());
}

TEST_F(GooglePlayGamesTest, LoginHandlerReportsEachLoginResultToItsCallback) {
    GoogleLoginHandler google;
    google.login([this](int code, bool success) { recordEvent(std::to_string(code) + (success ? " in" : " not in")); });
    // Codes 2 and 15 produce no event, so five results give three records. The last 0 shows that
    // the callback stays registered after a result.
    for (const int code : {0, 1, 2, 15, 0}) google.onActionResult(nullptr, code, "");
    EXPECT_THAT(takeEvents(), ElementsAre("0 in", "1 not in", "0 in"));
}

}  // namespace
