/*
 * Runs named server actions and the two reports against a logged-in test world, then reads the
 * effect from the store, the test server, the web server or the settings. Requests travel
 * asynchronously, so the tests wait before they look at a server.
 */
#include "widgets/actions/server_actions.h"
#include "controller/base/own_player.h"
#include "controller/economy/store.h"
#include "platform/settings_keys.h"
#include "widget_test.h"
#include "widgets/actions/reports.h"

namespace {

using RunServerAction = WidgetTest;
using ReportImpression = WidgetTest;
using ReportRoundComplete = WidgetTest;

// The two names differ, so a test can tell which of them an action has passed on.
constexpr ActionSource kSource{.screenName = "home screen", .leaderboardLoginScreenName = "leaderboard layer"};

TEST_F(RunServerAction, RecordsFromWhichScreenAStoreOrLoginWasOpened) {
    runServerAction("coinstore", kSource);
    EXPECT_EQ(world.game().store().getCoinStoreSource(), "home screen");
    runServerAction("leaderboard", kSource);
    EXPECT_EQ(world.game().store().getLoginPopupSource(), "leaderboard layer");
    runServerAction("invite", kSource);
    EXPECT_EQ(world.game().store().getLoginPopupSource(), "home screen");

    runServerAction("play", kSource);
    // The server learns of a table only after the pending messages have been handled.
    world.processUntilIdle();
    EXPECT_EQ(world.gameServer().playerInfo().table, "");
    runServerAction("playpublic", kSource);
    world.processUntilIdle();
    EXPECT_NE(world.gameServer().playerInfo().table, "");
}

TEST_F(RunServerAction, DoesNothingWhileOfflineIfTheActionNeedsTheServer) {
    world.setNetwork(false);
    // Lets the game notice the lost connection before it is given an action.
    world.processUntilIdle();
    runServerAction("energystore", kSource);
    EXPECT_EQ(world.game().store().getEnergyStoreSource(), "");
    runServerAction("energybyinvite", kSource);
    EXPECT_EQ(world.game().store().getFreeEnergyPopupSource(), "home screen");
}

TEST_F(ReportImpression, SendsThePlayerIdAndThePageTitleToTheSponsor) {
    reportImpression("cloudsTheme");
    ASSERT_TRUE(world.waitUntil([&] { return !web.requestedTargets().empty(); }));
    EXPECT_EQ(web.requestedTargets().front(),
              "/seen?userid=" + world.game().me().myJid() + "&source_campaign=yarvel&page_title=cloudsTheme");
}

TEST_F(ReportRoundComplete, CountsEachGameInOnlyOneReport) {
    engine::settings().setInt(keys::kGamesPerSession, 3);
    // The report resets the counter, so the three games cannot be counted again by the next one.
    reportRoundComplete();
    EXPECT_EQ(engine::settings().getInt(keys::kGamesPerSession), 0);
}

}  // namespace
