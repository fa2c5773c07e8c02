/*
 * Tests the small widgets of the game one by one: the values they display, the pictures they
 * download, their animations and the input they block. Most tests put a widget into a world, let
 * time or downloads pass and then ask the world or the widget what is visible. The two tests of
 * plain values need no world. The last test places many widgets on one screen and saves a picture
 * of it.
 */
#include "controller/base/game_config.h"
#include "controller/economy/wallet.h"
#include "controller/screens/main_layer_z.h"
#include "protocol/account/achievements.h"
#include "widget_test.h"
#include "widgets/panels/achievement_banner.h"
#include "widgets/panels/icon_button.h"
#include "widgets/panels/product_row.h"
#include "widgets/panels/publish_nearby_check_box.h"
#include "widgets/panels/tab_pair.h"
#include "widgets/panels/title_bar.h"
#include "widgets/pictures/emoticons.h"
#include "widgets/readouts/coin_display.h"
#include "widgets/readouts/energy_bar.h"
#include "widgets/readouts/player_badge.h"
#include "widgets/readouts/player_count_badge.h"
#include "widgets/scenery/cloud_curtain.h"
#include "widgets/scenery/scenery.h"

using namespace engine;

namespace {

using BalanceDisplays = WidgetTest;
using RoundPictures = WidgetTest;
using AchievementBanners = WidgetTest;
using CloudCurtains = WidgetTest;
using AllWidgets = WidgetTest;

// Mixes a very long German word with Devanagari and Japanese, so that titles and names are drawn
// with text that is wide and needs several scripts.
constexpr char kLongText[] = "Donaudampfschifffahrtsgesellschaftskapitän राष्ट्रीय 大会";

TEST(EnergyLevel, FillsTheEnergyBarUpToTheCapacity) {
    // 3 of 5 gives 60 percent. 12 of 10 stops at 100, although the text keeps the 12. A capacity
    // of zero must not lead to a division: 0 of 0 counts as empty and 3 of 0 as full. Unlimited
    // energy is full even with a reading of 0.
    for (const auto& [reading, percent, text] : {std::tuple(EnergyLevel{3, 5}, 60, "3/5"),
                                                 {EnergyLevel{12, 10}, 100, "12/10"},
                                                 {EnergyLevel{0, 0}, 0, "0/0"},
                                                 {EnergyLevel{3, 0}, 100, "3/0"},
                                                 {EnergyLevel{0, 5, true}, 100, "Unlimited"}}) {
        EXPECT_FLOAT_EQ(reading.percent(), percent);
        EXPECT_EQ(reading.text(), text);
    }
}

TEST(ProductTitle, IsSplitIntoTwoLinesWithoutTheNameOfTheGame) {
    // The colon separates the lines, and the lower one is put in capitals and ends at a
    // parenthesis, keeping its spaces: "Bag: 20 energy (Yarvel Quiz)" gives "Bag" and " 20 ENERGY
    // ". A parenthesis before the colon stays in the upper line. A colon at the very start does
    // not split off an empty upper line, and a title without a colon gives two empty lines.
    for (const auto& [title, upper, lower] : {std::tuple("Bag: 20 energy (Yarvel Quiz)", "Bag", " 20 ENERGY "),
                                              {"(Yarvel) Bag:x", "(Yarvel) Bag", "X"},
                                              {":all", ":all", "ALL"},
                                              {"No colon", "", ""}}) {
        EXPECT_EQ(splitProductTitle(title).upperLine, upper);
        EXPECT_EQ(splitProductTitle(title).lowerLine, lower);
    }
}

TEST_F(BalanceDisplays, ShowTheCoinsAndTheEnergyThatTheServerReports) {
    const auto energy = put(screen(), create<EnergyBar>(EnergyBar::Style::Lobby, 192), {500, 900});
    const auto coins = put(screen(), create<CoinDisplay>(CoinDisplay::Style::Lobby, energy->contentSize()), {110, 900});
    world.gameServer().setEnergy(3);
    world.gameServer().setCoins(750);
    world.processUntilIdle();
    // The argument is added to the server's value: 3 plus 1 is why "4/" is expected below. The
    // refresh comes after processUntilIdle(), when the new balances have reached the game.
    energy->refresh(1);
    coins->refresh();
    EXPECT_TRUE(world.shows("4/" + std::to_string(world.game().config().getEnergyCapacity())));
    EXPECT_TRUE(world.shows(world.game().wallet().getMoneyInFormat()));
    EXPECT_FALSE(world.shows("Unlimited Energy"));
    energy->show({.isUnlimited = true});
    EXPECT_TRUE(world.shows("Unlimited Energy"));
}

TEST_F(RoundPictures, ShowTheDownloadedPictureUnlessRemovedMeanwhile) {
    const auto face = world.add(create<RoundPicture>(35, 70));
    // A weak pointer, because the test must not keep this picture alive. Removing it from its
    // parent destroys it while its download is still under way, and the reply must then do no
    // harm.
    const Weak<RoundPicture> gone = world.add(create<RoundPicture>(35, 70));
    gone->load(web.url("/gone.png"));
    face->load(web.url("/face.png"));
    gone->removeFromParent();
    EXPECT_FALSE(gone);
    ASSERT_TRUE(world.waitUntil([&] { return face->picture() != nullptr; }));
    EXPECT_NEAR(face->picture()->bounds().width, 70, 0.01);

    // The file was downloaded above, so load() has the picture at once and no wait is needed.
    // ShrinkOnly must leave it at scale 1 instead of enlarging it to the 400 units of the circle.
    const auto roomy = create<RoundPicture>(200, 400, RoundPicture::ScaleMode::ShrinkOnly);
    roomy->load(web.url("/face.png"));
    ASSERT_TRUE(roomy->picture());
    EXPECT_EQ(roomy->picture()->scale(), 1);
}

TEST_F(RoundPictures, IgnoreADownloadedPictureOfThePreviousPlayer) {
    const auto face = world.add(create<RoundPicture>(35, 70));
    const auto next = world.add(create<RoundPicture>(35, 70));
    face->load(web.url("/first.png"));
    // Showing another player must cancel the effect of the load just before it, even though that
    // download still completes.
    face->showPlayer("nobody@quiz");
    next->load(web.url("/next.png"));
    // The second download was requested later, so its arrival plus half a second gives the first
    // one ample time to arrive. Checking right away would prove nothing.
    ASSERT_TRUE(world.waitUntil([&] { return next->picture() != nullptr; }));
    world.run(0.5f);
    EXPECT_EQ(face->picture()->pictureName(), "defaultplayericon.png");
}

TEST_F(AchievementBanners, ReleaseAllNodesAfterTheirAnimation) {
    // Counted before the banner exists, so any node that survives the animation makes the final
    // comparison fail.
    const on_screen::ObjectCounts before = world.countObjects();
    AchievementBanner::showOn(screen(), {.name = kLongText, .url = web.url("/cup.png")}, "a test");
    EXPECT_FALSE(world.shows("ACHIEVEMENT UNLOCKED"));
    world.run(0.6f);
    EXPECT_TRUE(world.shows("ACHIEVEMENT UNLOCKED"));
    // Must succeed while the banner is still up, because findNode() has no RoundPicture to return
    // once the banner is gone.
    EXPECT_TRUE(world.waitUntil([] { return on_screen::findNode<RoundPicture>()->picture() != nullptr; }));
    world.savePicture("achievement");
    world.run(2.6f);
    EXPECT_EQ(world.countObjects(), before);
}

TEST_F(CloudCurtains, CoverTheScreenAgainAfterFadingOut) {
    const auto curtain = world.add(create<CloudCurtain>(), main_layer_z::kClouds);
    // A cloud counts only if it is not fully transparent, so clouds that have returned to their
    // places but stayed faded do not cover a point.
    const auto cloudsOver = [&](Vec2 point) {
        return std::ranges::count_if(curtain->children(), [&](const auto& cloud) {
            return cloud->opacity() > 0 && cloud->containsPoint(point);
        });
    };
    const std::vector<Vec2> points{screen().at(0, 0), screen().at(1, 1), screen().at(0.5f, 0.5f), screen().at(0.5f, 1)};

    curtain->open(0.5f);
    world.run(0.6f);
    for (const Vec2 point : points) EXPECT_EQ(cloudsOver(point), 0);
    // Fading changes the clouds in another way than opening does, and close() has to undo both.
    // Each pause is 0.1 seconds longer than its animation, so the checks see the final state.
    curtain->fadeAway(0.1f);
    world.run(0.2f);
    curtain->close(1);
    world.run(1.1f);
    for (const Vec2 point : points) EXPECT_GT(cloudsOver(point), 0);
    world.savePicture("curtain");
}

TEST_F(CloudCurtains, BlockTapsAndKeysUntilTheyOpen) {
    int inputs = 0;
    const auto behind = world.add(create<Layer>());
    swallowTouches(*behind)->ended = [&](Touch&) { ++inputs; };
    addBackKeyListener(*behind, [&] { ++inputs; });
    const auto curtain = world.add(create<CloudCurtain>(), main_layer_z::kClouds);
    // Sends one tap and one back key and returns how many reached the layer behind: 2 if the
    // curtain lets input through, 0 if it blocks. The count restarts with each call.
    const auto countReceivedInputs = [&] {
        inputs = 0;
        world.tapAt(screen().at(0.5f, 0.5f));
        world.pressBack();
        return inputs;
    };
    EXPECT_EQ(countReceivedInputs(), 2);
    curtain->close(1);
    // Checked at once and again after two seconds: the curtain must block from the call of close()
    // on, not only when the clouds have met.
    EXPECT_EQ(countReceivedInputs(), 0);
    world.run(2);
    EXPECT_EQ(countReceivedInputs(), 0);
    curtain->open(1);
    // Input must pass as soon as opening begins, without waiting for the one second of the
    // animation.
    EXPECT_EQ(countReceivedInputs(), 2);
}

TEST(TitleBar, FillsTheWholeWidthOfATablet) {
    // A screen of 768 by 1024 is wider in proportion than a phone's, so a bar of fixed width would
    // leave a gap at the side.
    ScreenWorld world({.hasEmptyLobby = true, .screenSize = {768, 1024}});
    world.start();
    const auto bar = world.add(create<TitleBar>("ALERTS"));
    EXPECT_FLOAT_EQ(bar->background().bounds().width, visibleSize().width);
}

// Saves a picture that a developer can look at. The test fails if an asset is missing, because ScreenWorld checks this.
TEST_F(AllWidgets, FindTheirPictureFiles) {
    Node& all = screen();
    put(all, create<DriftingClouds>(1));
    const auto road = put(all, create<Road>(170, 7));
    put(*road, create<PlayerCountBadge>(12), road->at(0.5f, 0));
    put(all, create<TitleBar>(kLongText), TitleBar::positionAtTopOfScreen())->showCloseButton({});

    // The positions below assume an area 960 high. The offset ties it to the upper edge: on a
    // screen 1136 high, the node starts at 176.
    const auto top = put(all, create<Node>(), {0, all.height() - 960});
    // Each number is cast to the Style of both displays, so a changed order of either enum changes
    // this picture. The rows lie at 850, 788 and 726.
    for (const int look : {0, 1, 2}) {
        const float y = 850 - 62.0f * look;
        const float width = look == 0 ? 192 : 224;
        put(*top, create<CoinDisplay>(CoinDisplay::Style(look), Size{width, 0}), {125, y})->show("12,500", 12500);
        put(*top, create<EnergyBar>(EnergyBar::Style(look), width), {370, y})->show({7, 10});
    }
    put(*top, create<EnergyBar>(EnergyBar::Style::Lobby, 192), {125, 660})->show({.isUnlimited = true});
    put(*top, create<EnergyBar>(EnergyBar::Style::Result, 224), {370, 660})->show({.isUnlimited = true});
    const auto badge = put(*top, create<PlayerBadge>(25), {565, 760});
    badge->addProgressRingBackground();
    badge->setLevel("12");
    badge->animateProgressRing(60);

    put(*top, create<TabPair>("FRIENDS", "GLOBAL", Size{560, 70}, nullptr), {40, 600});
    const auto row = put(*top, create<ProductRow>(ProductRow::Style{}), {40, 410});
    row->setPicture(Sprite::fromFile("yq_rl_unlimited-icon.png"), 0.85f,
                    Sprite::fromFile("yq_ui_power_ui_item_holder.png"));
    row->setTextLines(splitProductTitle("Big bag: 200 energy (Yarvel Quiz)"));
    row->setPrice("₹ 1,299.00");
    put(*top, create<PublishNearbyCheckBox>(nullptr), {320, 375});
    const IconButton::Style share{"party_sharebtn.png", "party_shareicon.png", "party_shareline.png", 200};
    put(*top, create<IconButton>(share, "SHARE"), {130, 310});
    for (const EMOTICONS_TYPE emoticon : {EMOTICON_LAUGH, EMOTICON_CRY, EMOTICON_PUNCH, EMOTICON_RAGE}) {
        // The value of the enum sets the column, 90 apart, so fitting each face into 85 keeps
        // neighbours from overlapping.
        const auto face = put(*top, makeEmoticon(emoticon), {220 + 90.0f * static_cast<float>(emoticon), 280});
        fitInto(*face, {85, 85});
        face->run(repeatForever(animate(makeEmoticonAnimation(emoticon, 0.1f))));
    }
    world.run(1.2f);
    world.savePicture("widgets");
}

}  // namespace
