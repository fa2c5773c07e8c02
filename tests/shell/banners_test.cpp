/*
 * Shows banners through NotificationManager on a simulated screen and checks which texts are
 * visible, in what order, for how long, and which taps count as answers. Tests show banners with
 * the fixture's helpers, let time pass with world.run() and then read the screen, so results
 * depend on the order and length of those runs. Answers come back through the onAnswered callback
 * and are collected in one vector. A scene change takes two steps: a new layer is shown, then the
 * manager is told to bring the persisting banners back.
 */
#include <gmock/gmock.h>

#include "engine/engine.h"
#include "screens/screen_world.h"
#include "shell/notification_manager.h"
#include "widgets/kit/touches.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using enum Banner::Kind;

class NotificationBanners : public testing::Test {
protected:
    void SetUp() override { world.start(); }

    // Waits until the banners have stopped moving. Returns their texts from top to bottom.
    std::vector<std::string> visibleTexts() {
        // This time counts towards the display times as well, so tests must add 0.4 s for each
        // call.
        world.run(0.4f);
        std::vector<std::string> texts = world.texts();
        // World y grows upwards, so the negated y puts the highest banner first. Positions are
        // looked up by text, so two banners with equal texts could not be told apart here.
        std::ranges::sort(texts, {},
                          [](const std::string& text) { return -TestStage::centerOf(*on_screen::find(text)).y; });
        return texts;
    }
    // The text is also the key, so showing the same text again addresses the same banner instead
    // of adding one.
    void showText(const std::string& text, int seconds = 0, bool persist = false) {
        banners.show({.text = text, .key = text, .seconds = seconds, .persist = persist});
    }
    // The key is the player alone, without the status, so a new status replaces the player's
    // earlier one.
    void showPresence(const std::string& player, const std::string& status, int seconds = 0) {
        banners.show({.kind = Presence, .text = player + " is " + status, .key = player, .seconds = seconds});
    }
    void showChallenge(const std::string& table) { showQuestion(Challenge, "Come to " + table, table); }
    // Questions persist across scenes, and their answers land in the fixture's vector. A challenge
    // with 0 seconds is still there after 30 s, while a positive value makes the question expire.
    void showQuestion(Banner::Kind kind, const std::string& text, const std::string& key, int seconds = 0) {
        banners.show({.kind = kind,
                      .text = text,
                      .key = key,
                      .seconds = seconds,
                      .persist = true,
                      .onAnswered = [this](bool accepted) { answers.push_back(accepted); },
                      .playerId = "bolt@bot.quiz.example/phone"});
    }
    // The new layer comes up without banners; the second call puts back those that persist. The
    // logout test does these steps by hand to act between them.
    void changeScene() {
        world.stage().show(create<Layer>());
        banners.showPersistingNotifications();
    }

    ScreenWorld world{{.hasEmptyLobby = true}};
    NotificationManager& banners = *NotificationManager::getInstance();
    // Holds true for accept and false for decline, in the order of the taps. A banner that expires
    // adds nothing.
    std::vector<bool> answers;
};

// The repeated text adds no fourth banner. The 2 s banner is gone at 0.4 + 2 s, and the third one
// takes exactly its place. After another 0.4 + 3 s the 5 s banners have gone too, and the object
// counts show that nothing is left over.
TEST_F(NotificationBanners, MoveUpWhenABannerAboveExpires) {
    const on_screen::ObjectCounts before = world.countObjects();
    showText("first", 5);
    showText("second", 2);
    showText("second", 2);
    showText("third", 5);
    EXPECT_THAT(visibleTexts(), ElementsAre("first", "second", "third"));
    const Vec2 secondPlace = TestStage::centerOf(*on_screen::find("second"));
    world.run(2);
    EXPECT_THAT(visibleTexts(), ElementsAre("first", "third"));
    EXPECT_EQ(TestStage::centerOf(*on_screen::find("third")), secondPlace);
    world.run(3);
    EXPECT_EQ(world.countObjects(), before);
}

// Ada's second status reuses her banner, so three are on the screen when the long text arrives. It
// takes over the banner of "one" at the top. As "one" was the only persisting text and has been
// replaced, the next scene shows nothing.
TEST_F(NotificationBanners, FourthTextBannerReplacesTheOldestTextBanner) {
    showText("one", 0, true);
    showPresence("Ada", "online");
    showPresence("Bo", "online");
    showPresence("Ada", "offline");
    showText("आज रात का टूर्नामेंट शुरू होने वाला है, and this text is long enough for several lines");
    EXPECT_THAT(visibleTexts(), ElementsAre(testing::EndsWith("several lines"), "Ada is offline", "Bo is online"));
    world.savePicture("banner-texts");
    changeScene();
    EXPECT_THAT(visibleTexts(), IsEmpty());
}

// The second status arrives 2.8 s into the first one's 3 s. At 2.4 s after the change it must
// still be visible, which fails if the old timer goes on running; at 3.4 s or later it must be
// gone.
TEST_F(NotificationBanners, NewTextInAReusedBannerStaysForItsFullDisplayTime) {
    showPresence("Ada", "online", 3);
    world.run(2.8f);
    showPresence("Ada", "offline", 3);
    world.run(2);
    EXPECT_THAT(visibleTexts(), ElementsAre("Ada is offline"));
    world.run(1);
    EXPECT_THAT(visibleTexts(), IsEmpty());

    for (const char* text : {"one", "two", "three"}) showText(text);
    // This reuses the banner of "one" and brings its own shorter time, so it leaves before "two"
    // and "three", which came earlier.
    showText("four", 2);
    world.run(2);
    EXPECT_THAT(visibleTexts(), ElementsAre("two", "three"));
}

TEST_F(NotificationBanners, PersistentBannerReappearsInTheNextSceneUntilRemoved) {
    showText("stays", 0, true);
    showText("goes");
    changeScene();
    EXPECT_THAT(visibleTexts(), ElementsAre("stays"));
    banners.remove(Text, "stays");
    changeScene();
    EXPECT_THAT(visibleTexts(), IsEmpty());
}

// The repeated key t1 gives one banner, so two remain even after 30 s and a scene change.
TEST_F(NotificationBanners, ChallengeCanBeAnsweredOnlyOnce) {
    showChallenge("t1");
    showChallenge("t1");
    showChallenge("Maximiliane's big birthday party");
    changeScene();
    world.run(30);
    EXPECT_EQ(visibleTexts().size(), 2u);
    world.savePicture("banner-challenges");

    const Vec2 accept = TestStage::centerOf(*on_screen::find("acceptbtn.png"));
    world.tapAt(accept);
    // The second tap hits the same point before the answered banner has left. It must neither
    // repeat the answer nor reach the other challenge.
    world.tapAt(accept);
    world.run(0.4f);
    world.tap("declinebtn.png");
    EXPECT_THAT(answers, ElementsAre(true, false));
    changeScene();
    EXPECT_THAT(visibleTexts(), IsEmpty());
}

// The position of the button is measured on a first banner at rest, then reused for the second.
// The tap 0.25 s after showing is ignored, the one at 0.35 s counts.
TEST_F(NotificationBanners, TapDoesNotAnswerABannerThatIsStillSlidingIn) {
    showChallenge("t1");
    world.run(0.4f);
    const Vec2 accept = TestStage::centerOf(*on_screen::find("acceptbtn.png"));
    world.tap("declinebtn.png");
    world.run(0.4f);
    showChallenge("t2");
    world.run(0.25f);
    world.tapAt(accept);
    EXPECT_THAT(answers, ElementsAre(false));
    world.run(0.1f);
    world.tapAt(accept);
    EXPECT_THAT(answers, ElementsAre(false, true));
}

TEST_F(NotificationBanners, TapOnAnExpiredBannerDoesNotAnswerTheBannerBelow) {
    showChallenge("t1");
    world.run(0.4f);
    const Vec2 accept = TestStage::centerOf(*on_screen::find("acceptbtn.png"));
    showQuestion(Tournament, "The cup begins", "cup", 10);
    world.run(10);
    // The pauses add up, so the taps come 0.05, 0.25 and 0.35 s after the 10 s have passed, while
    // the banners are still rearranging. Only after a further 0.5 s does a tap at this point
    // answer the challenge.
    for (const float pause : {0.05f, 0.2f, 0.1f}) {
        world.run(pause);
        world.tapAt(accept);
        EXPECT_THAT(answers, IsEmpty());
    }
    world.run(0.5f);
    world.tapAt(accept);
    EXPECT_THAT(answers, ElementsAre(true));
}

// A plain text lets the tap through to the layer behind it, an invitation swallows it even beside
// its buttons. While a text lies over the invitation, a tap at the accept button neither answers
// nor reaches the layer, so the count stays at 1.
TEST_F(NotificationBanners, TapOnAnInvitationReachesOnlyItsVisibleButtons) {
    int tapsBehind = 0;
    swallowTouches(*mainLayer())->ended = [&](Touch&) { ++tapsBehind; };
    showText("news", 2);
    world.run(0.4f);
    world.tap("news");
    EXPECT_EQ(tapsBehind, 1);
    world.run(2);

    showChallenge("t1");
    world.run(0.4f);
    world.tap("Come to t1");
    const Vec2 accept = TestStage::centerOf(*on_screen::find("acceptbtn.png"));
    showText("news", 2);
    world.run(0.4f);
    world.tapAt(accept);
    EXPECT_THAT(answers, IsEmpty());
    world.run(2);
    world.tapAt(accept);
    EXPECT_THAT(answers, ElementsAre(true));
    EXPECT_EQ(tapsBehind, 1);
}

TEST_F(NotificationBanners, SurplusBannersWaitUntilThereIsSpaceOnTheScreen) {
    for (int number = 0; number < 1000; ++number) showChallenge(std::to_string(number));
    const std::vector<std::string> first = visibleTexts();
    EXPECT_THAT(first, testing::SizeIs(testing::Lt(15u)));
    EXPECT_EQ(first.front(), "Come to 0");
    changeScene();
    EXPECT_EQ(visibleTexts(), first);

    banners.remove(Challenge, "0");
    // This is the first banner still waiting. With ten on the screen, 0 to 9 are visible and "10"
    // waits; once "0" and "10" are removed, "11" moves up as the last one.
    banners.remove(Challenge, std::to_string(first.size()));
    const std::vector<std::string> next = visibleTexts();
    EXPECT_EQ(next.front(), "Come to 1");
    EXPECT_EQ(next.back(), "Come to " + std::to_string(first.size() + 1));
    world.savePicture("banner-flood");
}

TEST_F(NotificationBanners, ShowThePictureOfAChallengerAfterItsDownload) {
    showChallenge("t1");
    const auto showsStandIn = [] {
        return on_screen::findNode<RoundPicture>()->picture()->pictureName() == "defaultplayericon.png";
    };
    ASSERT_TRUE(showsStandIn());
    EXPECT_TRUE(world.waitUntil([&] { return !showsStandIn(); }));
}

// The key is the same, so the banner is reused, but text and picture must both follow the new
// sender. The old face may not stay.
TEST_F(NotificationBanners, RepeatedInvitationShowsThePictureOfItsNewSender) {
    const auto face = [] { return on_screen::findNode<RoundPicture>()->picture()->pictureName(); };
    showChallenge("t1");
    ASSERT_TRUE(world.waitUntil([&] { return face() != "defaultplayericon.png"; }));
    banners.show({.kind = Challenge, .text = "Come along, says a stranger", .key = "t1", .playerId = "nobody@quiz"});
    EXPECT_THAT(visibleTexts(), ElementsAre("Come along, says a stranger"));
    EXPECT_EQ(face(), "defaultplayericon.png");
}

TEST_F(NotificationBanners, LongTextsDoNotCoverTheScreenOrTheButtons) {
    std::string lines;
    for (int line = 0; line < 70; ++line) lines += "M\n";
    for (const std::string& text : {lines, std::string(1000, 'W')}) {
        showChallenge(text);
        world.run(0.4f);
        world.savePicture("banner-long");
        ASSERT_TRUE(world.shows("unlockedbg.png") && world.shows(text));
        EXPECT_LT(on_screen::find("unlockedbg.png")->height(), visibleSize().height / 3);
        const Node& label = *on_screen::find(text);
        // The right edge of the label has to end before the left edge of the accept button, both
        // computed from centre and half width.
        EXPECT_LT(
            TestStage::centerOf(label).x + label.bounds().width / 2,
            TestStage::centerOf(*on_screen::find("acceptbtn.png")).x - on_screen::find("acceptbtn.png")->width() / 2);
        world.tap("declinebtn.png");
        world.run(0.4f);
    }
    EXPECT_EQ(answers.size(), 2u);
}

TEST_F(NotificationBanners, LongerDisplayTimeGivesAHigherPriority) {
    const auto banner = create<IncomingNotificationView>(Banner{});
    // Each second of display time adds one: 0 gives 1008 and 3 gives 1011. The value -1 ranks
    // above both.
    for (const auto& [seconds, priority] : {std::pair(-1, 2007), {0, 1008}, {3, 1011}}) {
        banner->setTimeToLive(seconds);
        EXPECT_EQ(banner->getPriority(), priority);
    }
    // The last time set was 3 s. After 5 s the priority is that of 0 s and has not sunk further.
    world.run(5);
    EXPECT_EQ(banner->getPriority(), 1008);
}

TEST_F(NotificationBanners, ChallengeWithoutATextCanBeDeclined) {
    showQuestion(Challenge, "", "t1");
    world.run(0.4f);
    world.tap("declinebtn.png");
    world.run(0.4f);
    EXPECT_FALSE(world.shows("unlockedbg.png"));
}

TEST_F(NotificationBanners, TournamentInvitationDisappearsAfterItsDisplayTime) {
    // Showing the same key twice gives a single banner. It is there at 9.4 s and gone after 10.4
    // s, and persisting does not bring an expired banner back.
    for (int times = 0; times < 2; ++times) showQuestion(Tournament, "The cup begins", "cup", 10);
    world.run(9);
    EXPECT_THAT(visibleTexts(), ElementsAre("The cup begins"));
    world.savePicture("banner-tournament");
    world.run(1);
    changeScene();
    EXPECT_THAT(visibleTexts(), IsEmpty());
    EXPECT_THAT(answers, IsEmpty());
}

TEST_F(NotificationBanners, LogoutDuringASceneChangeKeepsOnlyChallengeBanners) {
    showChallenge("t1");
    showText("news", 0, true);
    showQuestion(Tournament, "The cup begins", "cup");
    world.stage().show(create<Layer>());
    // Called between the two steps of a scene change, this spares the challenge but drops the
    // persisting text and the tournament. The later call, made with the challenge on the screen,
    // removes that as well.
    banners.removeAllNotifications();
    banners.showPersistingNotifications();
    EXPECT_THAT(visibleTexts(), ElementsAre("Come to t1"));
    banners.removeAllNotifications();
    changeScene();
    EXPECT_THAT(visibleTexts(), IsEmpty());
}

TEST_F(NotificationBanners, InviteButtonAsksForConfirmationBeforeInviting) {
    showQuestion(Message, "Ada is here", "ada");
    world.run(0.4f);
    world.savePicture("banner-invite");
    // "No" must come first: it leaves the banner open and records nothing, so INVITE can be tapped
    // again. "Yes" then records the one answer and closes the banner.
    for (const char* answer : {"No", "Yes"}) {
        world.tap("INVITE");
        world.run(0.5f);
        world.tap(answer);
        world.run(0.5f);
    }
    EXPECT_THAT(answers, ElementsAre(true));
    EXPECT_THAT(visibleTexts(), IsEmpty());
}

}  // namespace
