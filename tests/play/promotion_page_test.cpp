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
    void order(const std::string& caption) {
        start({.shape = {.skill = 0, .questions = 2}});
        gameScreens().openWebView(pageAddress());
        world->run(1);
        ASSERT_TRUE(world->until([&] { return linkTo(caption).has_value(); }));
        world->savePicture("promotion-page");
        world->tapAt(*linkTo(caption));
        ASSERT_TRUE(world->until([&] { return !linkTo(caption) && linkTo(kWayBack); }));
        world->savePicture("promotion-prepared");
        world->tapAt(*linkTo(kWayBack));
        ASSERT_TRUE(world->until([] { return !sight::findNode<WebView>(); }));
    }
    std::string pageAddress() { return world->house().address("/surprises?who=" + world->house().person().id); }
    static std::optional<Vec2> linkTo(const std::string& caption) {
        auto* page = sight::findNode<WebView>();
        return page ? findLink(*page, caption) : std::nullopt;
    }
};

TEST_F(PromotionPage, LeadsToAVideoAnAdvertisementAndASurvey) {
    order("A video, an ad and a survey");
    join("public");
    ASSERT_TRUE(world->runUntil([this] { return !world->house().told("imagelink").empty(); }));
    const std::string film = world->house().told("imagelink").back()["questionlink"]["video_url"].text;
    ASSERT_TRUE(world->until([&] { return world->game().questionMedia().findVideoInMapAndStauts(film); }));
    enterGame();
    EXPECT_EQ(settings().getText("VIDEOLOADEDKEY"), film);
    EXPECT_TRUE(world->until([] { return showsDownload({608, 300}); }));
    world->savePicture("rare-video");
    const std::string right = question().right;
    world->tap(right);

    ASSERT_TRUE(world->waitFor("No, thanks"));
    world->run(1);
    EXPECT_TRUE(world->until([] { return showsDownload({608, 300}); }));
    world->savePicture("rare-advertisement");
    world->tap("No, thanks");

    ASSERT_TRUE(world->waitFor("Just right"));
    world->run(1);
    world->savePicture("rare-survey");
    world->tap("Just right");

    ASSERT_TRUE(waitForOptions(2));
    EXPECT_TRUE(world->shows("2/2"));
    world->savePicture("rare-after");
    EXPECT_THAT(answersHeard(), ElementsAre(right, "No, thanks", "Just right"));
    world->tap(question().right);
    EXPECT_TRUE(world->runUntil([this] { return scene().showsResult(); }));
}

TEST_F(PromotionPage, LeadsAGuestToFriendsWhoCanBeAskedForEnergy) {
    order("Friends to ask for energy");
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
