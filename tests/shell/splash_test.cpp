/*
 * Runs the start of the program: the splash screen with its intro, login and progress bar, then
 * the change to the lobby, and also the loading scene and the choice of facts. The splash tests
 * build a ScreenWorld and move time in small steps, because they check what is visible at certain
 * moments before the lobby opens. The facts tests need no screen. They work on a text file and on
 * counters in the settings, with a fresh data folder where something is saved.
 */
#include <gmock/gmock.h>

#include "controller/base/current_screen.h"
#include "controller/base/own_player.h"
#include "controller/entry/deep_links.h"
#include "engine/engine.h"
#include "fresh_data_folder.h"
#include "platform/settings_keys.h"
#include "platform/web/web_manager.h"
#include "practice/server.h"
#include "screens/screen_world.h"
#include "shell/facts.h"
#include "shell/spare/loading_scene.h"
#include "support/web_server.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Can be called only while a progress bar is on the stage, since the node found is used unchecked.
float splashProgress() { return on_screen::findNode<ProgressNode>()->percentage(); }

// A failed assertion leaves only this helper; the calling test goes on.
void writeFactsFile(const std::string& text) { ASSERT_TRUE(writeFile(writableFolder() + keys::kFactsFile, text)); }

TEST(Splash, PlaysItsIntroDuringTheLoginAndThenOpensTheLobby) {
    ScreenWorld world({.hasEmptyLobby = true});
    writeFactsFile("Honey never spoils: jars from the tombs of the pharaohs could still be eaten today, it is said.\n");
    ASSERT_TRUE(world.waitUntil([&] { return world.game().me().isLoggedIn(); }));
    world.run(2);
    EXPECT_TRUE(world.shows("DID YOU KNOW ?"));
    // The fact is too long for its place, so "it is said." is cut to "it i..".
    EXPECT_TRUE(world.shows("could still be eaten today, it i.."));
    EXPECT_FALSE(world.shows("yarvelgametitle.png"));
    // The bar waits at half although the login is done, as the intro is still playing.
    EXPECT_EQ(splashProgress(), 50);
    world.savePicture("splash-logo");

    world.run(1.4f);
    EXPECT_TRUE(world.shows("PRESENTS"));
    EXPECT_TRUE(world.shows("yarvelgametitle.png"));
    world.savePicture("splash-title");
    world.run(0.5f);
    EXPECT_TRUE(world.game().screen().runningLobby());
    // The frames of the splash must be unloaded once the lobby is there.
    EXPECT_FALSE(findSheetFrame("quobi_logo_2.png"));
}

TEST(Splash, DeepLinkReceivedDuringTheIntroIsOpenedInTheLobby) {
    ScreenWorld world;
    ASSERT_TRUE(world.waitUntil([&] { return world.game().me().isLoggedIn(); }));
    // The lobby does not exist yet, so the link has to be kept until it opens. The text expected
    // below is what this player gets for the leaderboard.
    world.game().deepLinks().onDataFromDeepIntegrationReceived({{"open_window", "leaderboard"}});
    ASSERT_TRUE(world.runUntil([&] { return world.game().screen().runningLobby() != nullptr; }));
    world.run(3);
    EXPECT_TRUE(world.shows("Login to get Leaderboard")) << testing::PrintToString(world.texts());
    world.savePicture("splash-link");
}

TEST(Splash, ProgressBarStopsAtHalfUntilTheNetworkReturns) {
    ScreenWorld world({.hasEmptyLobby = true});
    world.setNetwork(false);
    world.run(20);
    EXPECT_EQ(splashProgress(), 50);
    world.savePicture("splash-offline");
    world.setNetwork(true);
    world.start();
}

TEST(Splash, TheBackKeyAsksBeforeQuitting) {
    ScreenWorld world({.hasEmptyLobby = true});
    world.run(0.5f);
    world.pressBack();
    world.run(0.5f);
    world.savePicture("splash-quit");
    world.tap("No");
    world.run(0.5f);
    EXPECT_FALSE(world.shows("Are you sure, you want to quit?"));
    // From here on the player is offline, and the question has to appear over the connection
    // message. "No" must return to that message.
    world.xmppServer().refuseConnections();
    world.setNetwork(false);
    world.processUntilIdle();
    world.pressBack();
    world.run(0.5f);
    world.savePicture("splash-quit-offline");
    world.tap("No");
    EXPECT_TRUE(world.shows("Check your internet connection"));
    world.pressBack();
    world.run(0.5f);
    world.tap("Yes");
    // The program ends during a step, not directly in the tap.
    world.step();
    EXPECT_TRUE(director().hasProgramEnded());
}

TEST(Splash, ShowsTheSponsorsLogoFromTheSecondLaunchAndCountsTheImpression) {
    // Declared before the world, so the server outlives it. Every request gets the same image,
    // including the impression.
    const WebServer web([](WebServer::Connection& connection) { connection.respond(readFile("avtar_3.png")); });
    const std::string logo = web.url("/logo.png");
    ScreenWorld world(
        {.serverOptions = {.config = {{"splash_screen_logo_url", logo}, {"brand_impressions_url", web.url("/seen?")}}},
         .hasEmptyLobby = true});
    // The first launch only fetches the logo. Restarting before the file is stored would leave the
    // second launch without it.
    ASSERT_TRUE(world.waitUntil([&] { return quobi::WebManager::getInstance()->isFileExist(logo); }));
    world.start();

    world.restart();
    world.run(3);
    world.savePicture("splash-sponsor");
    world.start();
    ASSERT_TRUE(world.waitUntil([&] { return web.requestedTargets().size() > 1; }));
    // Exactly two requests show that the stored logo is not fetched again and that only the launch
    // which showed it is counted.
    EXPECT_THAT(web.requestedTargets(), ElementsAre("/logo.png", testing::EndsWith("&page_title=splash")));
}

TEST(LoadingScene, OpensTheLobbyAfterItsAnimation) {
    ScreenWorld world({.hasEmptyLobby = true});
    world.start();
    showScene(LoadingScene::createScene());
    world.run(3);
    EXPECT_TRUE(world.shows("LOADING..."));
    world.savePicture("loading");
    // The test starts the closing animation itself; the lobby follows within 2.2 s.
    mainLayer<LoadingScene>()->animateInTransitionalClouds();
    world.run(2.2f);
    EXPECT_TRUE(world.game().screen().runningLobby());
}

TEST(SplashFacts, FileCanUseAnyKindOfLineBreak) {
    EXPECT_THAT(parseFacts("a\n\nb"), ElementsAre("a", "b"));
    // Lines are split at the line feed if there is one, so a carriage return before it stays in
    // the text. Only a text without line feeds is split at carriage returns. Empty lines are
    // dropped.
    EXPECT_THAT(parseFacts("a\r\nb\r\n"), ElementsAre("a\r", "b\r"));
    EXPECT_THAT(parseFacts("a\rb\r"), ElementsAre("a", "b"));
}

TEST(SplashFacts, LeastShownFactIsShownNext) {
    const FreshDataFolder folder;
    // The number of showings is saved under the text of the fact itself. "old" starts at 2, the
    // others at 0, so four picks bring "new" and "newer" to 2 each before "old" has a turn.
    settings().setInt("old", 2);
    std::vector<std::string> shown;
    for (int launch = 0; launch < 4; ++launch) shown.push_back(getLeastRecentlyUsedFact({"old", "new", "newer"}));
    EXPECT_THAT(shown, testing::UnorderedElementsAre("new", "newer", "new", "newer"));
}

TEST(SplashFacts, FactsFileCannotOverwriteASetting) {
    const FreshDataFolder folder;
    settings().setText(keys::kLogin, keys::kGoogle);
    // Because counts are saved under the text, a fact spelled like a settings key could replace
    // that setting. Both lines are far shorter than 30 characters, so the length below proves that
    // neither was picked.
    writeFactsFile("LoginKey\nΓεια σου\n");
    EXPECT_GT(pickFact().size(), 30u);  // a built-in fact
    EXPECT_EQ(settings().getText(keys::kLogin), keys::kGoogle);
}

}  // namespace
