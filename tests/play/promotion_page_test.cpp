/*
 * Opens the practice server's promotion page in the game's web view, taps a link there and plays
 * on to see the events that the server has prepared. Each test first calls tapPromotionLink, which
 * starts the game with fixed rules, visits the page and returns to the game. Only then does a test
 * join a table or open the message window.
 */
#include "app/screens.h"
#include "controller/content/question_media.h"
#include "controller/economy/admin_messages.h"
#include "engine/engine.h"
#include "play_test.h"
#include "support/page_link.h"

using namespace engine;
using testing::ElementsAre;

// Tests the events that the practice server sends after the player has tapped a link of its promotion page.
namespace {

constexpr char kWayBack[] = "Back to the game";

class PromotionPage : public PlayTest {
protected:
    void tapPromotionLink(const std::string& caption) {
        // Robots give no right answers and a game has two questions, so the course of the game is
        // known and the counter later reads 2/2.
        start({.gameplay = {.robot_right_answer_probability = 0, .max_questions_per_game = 2}});
        makeScreenFactory().openWebView(pageUrl());
        world->run(1);
        // A failed ASSERT here leaves only this helper, not the calling test.
        ASSERT_TRUE(world->waitUntil([&] { return findLinkPosition(caption).has_value(); }));
        world->savePicture("promotion-page");
        world->tapAt(*findLinkPosition(caption));
        ASSERT_TRUE(world->waitUntil([&] { return !findLinkPosition(caption) && findLinkPosition(kWayBack); }));
        world->savePicture("promotion-prepared");
        world->tapAt(*findLinkPosition(kWayBack));
        ASSERT_TRUE(world->waitUntil([] { return !on_screen::findNode<WebView>(); }));
    }
    std::string pageUrl() { return world->gameServer().url("/surprises?who=" + world->gameServer().playerInfo().id); }
    // Without a web view the result is empty, so the helper can be polled while the page opens or
    // closes.
    static std::optional<Vec2> findLinkPosition(const std::string& caption) {
        auto* page = on_screen::findNode<WebView>();
        return page ? findLink(*page, caption) : std::nullopt;
    }
};

TEST_F(PromotionPage, TappedLinkAddsAVideoAnAdvertisementAndASurveyToTheNextGame) {
    tapPromotionLink("A video, an ad and a survey");
    join("public");
    ASSERT_TRUE(world->runUntil([this] { return !world->gameServer().sentPushes("imagelink").empty(); }));
    const std::string film = world->gameServer().sentPushes("imagelink").back()["questionlink"]["video_url"].text;
    // The test enters the game only when the video is stored, so that the first question can use
    // it.
    ASSERT_TRUE(world->waitUntil([&] { return world->game().questionMedia().findVideoInMapAndStauts(film); }));
    enterGame();
    EXPECT_EQ(settings().getText("VIDEOLOADEDKEY"), film);
    EXPECT_TRUE(world->waitUntil([] { return isDownloadShown({608, 300}); }));
    world->savePicture("rare-video");
    // The answer is saved because question() refers to a later question by the time the answers
    // are compared.
    const std::string right = question().right_answer;
    world->tap(right);

    ASSERT_TRUE(world->waitFor("No, thanks"));
    world->run(1);
    EXPECT_TRUE(world->waitUntil([] { return isDownloadShown({608, 300}); }));
    world->savePicture("rare-advertisement");
    world->tap("No, thanks");

    ASSERT_TRUE(world->waitFor("Just right"));
    world->run(1);
    world->savePicture("rare-survey");
    world->tap("Just right");

    ASSERT_TRUE(waitForOptions(2));
    // The advertisement and the survey each take a turn and an answer but do not raise the number:
    // the question after them is 2 of 2.
    EXPECT_TRUE(world->shows("2/2"));
    world->savePicture("rare-after");
    EXPECT_THAT(receivedAnswers(), ElementsAre(right, "No, thanks", "Just right"));
    world->tap(question().right_answer);
    EXPECT_TRUE(world->runUntil([this] { return scene().isResultShown(); }));
}

TEST_F(PromotionPage, TappedLinkAddsFriendsWhomThePlayerCanAskForEnergy) {
    tapPromotionLink("Friends to ask for energy");
    world->game().adminMessages().showAlertLayer();
    world->run(1);
    world->savePicture("rare-alert");
    world->tap("Ask");
    ASSERT_TRUE(world->waitFor("5 SELECTED OUT OF 5", 3));
    world->run(1);
    world->savePicture("rare-friends");
    EXPECT_TRUE(world->shows("Chiara"));
    EXPECT_FALSE(world->shows("LOADING"));
}

}  // namespace
