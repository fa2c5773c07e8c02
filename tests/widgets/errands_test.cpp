/*
 * Runs action words and reports and checks the traces they leave: the source noted in the store,
 * the player's table at the server, a web request or a changed setting.
 */
#include "controller/base/own_player.h"
#include "controller/economy/store.h"
#include "platform/settings_keys.h"
#include "widget_test.h"
#include "widgets/errands/action_words.h"
#include "widgets/errands/reports.h"

namespace {

using Errands = WidgetTest;

// The two names differ, so a test can tell which of them a word passed on.
constexpr ActionSource kSource{.screen = "home screen", .leaderboardLogin = "leaderboard layer"};

TEST_F(Errands, AWordDoesItsThingAndSaysWhereItCameFrom) {
    runActionWord("coinstore", kSource);
    EXPECT_EQ(world.game().store().getCoinStoreSource(), "home screen");
    runActionWord("leaderboard", kSource);
    EXPECT_EQ(world.game().store().getLoginPopupSource(), "leaderboard layer");
    runActionWord("invite", kSource);
    EXPECT_EQ(world.game().store().getLoginPopupSource(), "home screen");

    runActionWord("play", kSource);
    world.settle();
    // "play" alone must not seat the player at a table; "playpublic" does.
    EXPECT_EQ(world.house().person().table, "");
    runActionWord("playpublic", kSource);
    world.settle();
    EXPECT_NE(world.house().person().table, "");
}

TEST_F(Errands, AWordThatNeedsTheServerWaitsForTheNetwork) {
    world.setNetwork(false);
    world.settle();
    runActionWord("energystore", kSource);
    // Offline, this word has not even noted its source, while "energybyinvite" works without the
    // network.
    EXPECT_EQ(world.game().store().getEnergyStoreSource(), "");
    runActionWord("energybyinvite", kSource);
    EXPECT_EQ(world.game().store().getFreeEnergyPopupSource(), "home screen");
}

TEST_F(Errands, TheSponsorHearsWhoSawWhichPage) {
    reportImpression("cloudsTheme");
    ASSERT_TRUE(world.until([&] { return !web.targets().empty(); }));
    EXPECT_EQ(web.targets().front(),
              "/seen?userid=" + world.game().me().myJid() + "&source_campaign=yarvel&page_title=cloudsTheme");
}

TEST_F(Errands, GamesAreReportedOnce) {
    engine::settings().setInt(keys::kGamesPerSession, 3);
    reportRoundComplete();
    // The report resets the counter from 3 to 0, so the same games are not counted again next
    // time.
    EXPECT_EQ(engine::settings().getInt(keys::kGamesPerSession), 0);
}

}  // namespace
