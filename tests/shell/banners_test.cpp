#include <gmock/gmock.h>

#include "engine/engine.h"
#include "screens/screen_world.h"
#include "shell/notification_manager.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using enum Banner::Kind;

class Banners : public testing::Test {
protected:
    void SetUp() override { world.start(); }

    // Waits until the banners have stopped moving. Returns their texts from top to bottom.
    std::vector<std::string> shown() {
        world.run(0.4f);
        std::vector<std::string> texts = world.texts();
        std::ranges::sort(texts, {}, [](const std::string& text) { return -Stage::middleOf(*sight::find(text)).y; });
        return texts;
    }
    void say(const std::string& text, int seconds = 0, bool persist = false) {
        banners.show({.text = text, .key = text, .seconds = seconds, .persist = persist});
    }
    void tellThat(const std::string& player, const std::string& status, int seconds = 0) {
        banners.show({.kind = Presence, .text = player + " is " + status, .key = player, .seconds = seconds});
    }
    void challenge(const std::string& table) { ask(Challenge, "Come to " + table, table); }
    void ask(Banner::Kind kind, const std::string& text, const std::string& key, int seconds = 0) {
        banners.show({.kind = kind,
                      .text = text,
                      .key = key,
                      .seconds = seconds,
                      .persist = true,
                      .answer = [this](bool accepted) { answers.push_back(accepted); },
                      .playerId = "bolt@bot.quiz.example/phone"});
    }
    void changeScene() {
        world.stage().show(create<Layer>());
        banners.showPersistingNotifications();
    }

    ScreenWorld world{{.plainLobby = true}};
    NotificationManager& banners = *NotificationManager::getInstance();
    std::vector<bool> answers;
};

TEST_F(Banners, TextsStackUpAndCloseRanksWhenOneExpires) {
    const sight::Counts before = world.counts();
    say("first", 5);
    say("second", 2);
    say("second", 2);
    say("third", 5);
    EXPECT_THAT(shown(), ElementsAre("first", "second", "third"));
    const Vec2 secondPlace = Stage::middleOf(*sight::find("second"));
    world.run(2);
    EXPECT_THAT(shown(), ElementsAre("first", "third"));
    EXPECT_EQ(Stage::middleOf(*sight::find("third")), secondPlace);
    world.run(3);
    EXPECT_EQ(world.counts(), before);
}

TEST_F(Banners, AFourthTextTakesTheFirstsPlaceAndPresenceItsOwn) {
    say("one", 0, true);
    tellThat("Ada", "online");
    tellThat("Bo", "online");
    tellThat("Ada", "offline");
    say("आज रात का टूर्नामेंट शुरू होने वाला है, and this text is long enough for several lines");
    EXPECT_THAT(shown(), ElementsAre(testing::EndsWith("several lines"), "Ada is offline", "Bo is online"));
    world.savePicture("banner-texts");
    changeScene();
    EXPECT_THAT(shown(), IsEmpty());
}

TEST_F(Banners, ATextThatTakesABannerStaysForItsOwnTime) {
    tellThat("Ada", "online", 3);
    world.run(2.8f);
    tellThat("Ada", "offline", 3);
    world.run(2);
    EXPECT_THAT(shown(), ElementsAre("Ada is offline"));
    world.run(1);
    EXPECT_THAT(shown(), IsEmpty());

    for (const char* text : {"one", "two", "three"}) say(text);
    say("four", 2);
    world.run(2);
    EXPECT_THAT(shown(), ElementsAre("two", "three"));
}

TEST_F(Banners, WhatPersistsComesBackInTheNextSceneUntilItIsRemoved) {
    say("stays", 0, true);
    say("goes");
    changeScene();
    EXPECT_THAT(shown(), ElementsAre("stays"));
    banners.remove(Text, "stays");
    changeScene();
    EXPECT_THAT(shown(), IsEmpty());
}

TEST_F(Banners, AChallengeIsAnsweredOnce) {
    challenge("t1");
    challenge("t1");
    challenge("Maximiliane's big birthday party");
    changeScene();
    world.run(30);
    EXPECT_EQ(shown().size(), 2u);
    world.savePicture("banner-challenges");

    const Vec2 accept = Stage::middleOf(*sight::find("acceptbtn.png"));
    world.tapAt(accept);
    world.tapAt(accept);
    world.run(0.4f);
    world.tap("declinebtn.png");
    EXPECT_THAT(answers, ElementsAre(true, false));
    changeScene();
    EXPECT_THAT(shown(), IsEmpty());
}

TEST_F(Banners, AnInvitationThatGlidesUnderTheFingerIsNotAnswered) {
    challenge("t1");
    world.run(0.4f);
    const Vec2 accept = Stage::middleOf(*sight::find("acceptbtn.png"));
    world.tap("declinebtn.png");
    world.run(0.4f);
    challenge("t2");
    world.run(0.25f);
    world.tapAt(accept);
    EXPECT_THAT(answers, ElementsAre(false));
    world.run(0.1f);
    world.tapAt(accept);
    EXPECT_THAT(answers, ElementsAre(false, true));
}

TEST_F(Banners, WhatOneHasCoveredTakesNoTapThatWasMeantForIt) {
    challenge("t1");
    world.run(0.4f);
    const Vec2 accept = Stage::middleOf(*sight::find("acceptbtn.png"));
    ask(Tournament, "The cup begins", "cup", 10);
    world.run(10);
    for (const float pause : {0.05f, 0.2f, 0.1f}) {
        world.run(pause);
        world.tapAt(accept);
        EXPECT_THAT(answers, IsEmpty());
    }
    world.run(0.5f);
    world.tapAt(accept);
    EXPECT_THAT(answers, ElementsAre(true));
}

TEST_F(Banners, OfAFloodThoseAreShownThatFitAndTheOthersFollow) {
    for (int number = 0; number < 1000; ++number) challenge(std::to_string(number));
    const std::vector<std::string> first = shown();
    EXPECT_THAT(first, testing::SizeIs(testing::Lt(15u)));
    EXPECT_EQ(first.front(), "Come to 0");
    changeScene();
    EXPECT_EQ(shown(), first);

    banners.remove(Challenge, "0");
    banners.remove(Challenge, std::to_string(first.size()));
    const std::vector<std::string> next = shown();
    EXPECT_EQ(next.front(), "Come to 1");
    EXPECT_EQ(next.back(), "Come to " + std::to_string(first.size() + 1));
    world.savePicture("banner-flood");
}

TEST_F(Banners, AChallengersPictureIsPutInWhenTheirCardComes) {
    challenge("t1");
    const auto showsStandIn = [] {
        return sight::findNode<RoundPicture>()->picture()->pictureName() == "defaultplayericon.png";
    };
    ASSERT_TRUE(showsStandIn());
    EXPECT_TRUE(world.until([&] { return !showsStandIn(); }));
}

TEST_F(Banners, WhoeverInvitesToTheSameTableNextIsShownWithTheirOwnFace) {
    const auto face = [] { return sight::findNode<RoundPicture>()->picture()->pictureName(); };
    challenge("t1");
    ASSERT_TRUE(world.until([&] { return face() != "defaultplayericon.png"; }));
    banners.show({.kind = Challenge, .text = "Come along, says a stranger", .key = "t1", .playerId = "nobody@quiz"});
    EXPECT_THAT(shown(), ElementsAre("Come along, says a stranger"));
    EXPECT_EQ(face(), "defaultplayericon.png");
}

TEST_F(Banners, NoTextMakesOneCoverTheScreen) {
    std::string lines;
    for (int line = 0; line < 70; ++line) lines += "M\n";
    for (const std::string& text : {lines, std::string(150, 'W')}) {
        challenge(text);
        world.run(0.4f);
        world.savePicture("banner-long");
        ASSERT_TRUE(world.shows("unlockedbg.png") && world.shows(text));
        EXPECT_LT(sight::find("unlockedbg.png")->height(), visibleSize().height / 3);
        const Node& label = *sight::find(text);
        EXPECT_LT(Stage::middleOf(label).x + label.bounds().width / 2,
                  Stage::middleOf(*sight::find("acceptbtn.png")).x - sight::find("acceptbtn.png")->width() / 2);
        world.tap("declinebtn.png");
        world.run(0.4f);
    }
    EXPECT_EQ(answers.size(), 2u);
}

TEST_F(Banners, WhatLastsLongerHasTheHigherPriority) {
    const auto banner = create<IncomingNotificationView>(Banner{});
    for (const auto& [seconds, priority] : {std::pair(-1, 2007), {0, 1008}, {3, 1011}}) {
        banner->setTimeToLive(seconds);
        EXPECT_EQ(banner->getPriority(), priority);
    }
    world.run(5);
    EXPECT_EQ(banner->getPriority(), 1008);
}

TEST_F(Banners, OneWithoutATextGoesLikeAnyOther) {
    ask(Challenge, "", "t1");
    world.run(0.4f);
    world.tap("declinebtn.png");
    world.run(0.4f);
    EXPECT_FALSE(world.shows("unlockedbg.png"));
}

TEST_F(Banners, ATournamentInvitesForTenSeconds) {
    for (int times = 0; times < 2; ++times) ask(Tournament, "The cup begins", "cup", 10);
    world.run(9);
    EXPECT_THAT(shown(), ElementsAre("The cup begins"));
    world.savePicture("banner-tournament");
    world.run(1);
    changeScene();
    EXPECT_THAT(shown(), IsEmpty());
    EXPECT_THAT(answers, IsEmpty());
}

TEST_F(Banners, ALogoutSparesOnlyChallengesThatWaitForTheNextScene) {
    challenge("t1");
    say("news", 0, true);
    ask(Tournament, "The cup begins", "cup");
    world.stage().show(create<Layer>());
    banners.removeAllNotifications();
    banners.showPersistingNotifications();
    EXPECT_THAT(shown(), ElementsAre("Come to t1"));
    banners.removeAllNotifications();
    changeScene();
    EXPECT_THAT(shown(), IsEmpty());
}

TEST_F(Banners, AnInvitationIsConfirmedFirst) {
    ask(Message, "Ada is here", "ada");
    world.run(0.4f);
    world.savePicture("banner-invite");
    for (const char* answer : {"No", "Yes"}) {
        world.tap("INVITE");
        world.run(0.5f);
        world.tap(answer);
        world.run(0.5f);
    }
    EXPECT_THAT(answers, ElementsAre(true));
    EXPECT_THAT(shown(), IsEmpty());
}

}  // namespace
