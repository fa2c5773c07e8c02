/*
 * Puts lobby widgets and helper functions into a simulated world and checks what a player would
 * then see or hear. Each test builds its own world, so that nothing carries over, and acts by a
 * tap or a direct call. Simulated time passes in run() or waitFor(), so checks on animated content
 * follow such a call. Some tests also read stored values, such as the saved password.
 */
#include "controller/base/own_player.h"
#include "controller/economy/store.h"
#include "controller/overlays/dialogs.h"
#include "engine/device/protected_store.h"
#include "lobby/selection/rewards_strip.h"
#include "lobby/spare/configurable_button.h"
#include "lobby/spare/holder_positions.h"
#include "lobby/spare/match_making_layer.h"
#include "lobby/spare/unbound_actions.h"
#include "lobby/spare/unused_animations.h"
#include "lobby_world.h"
#include "widgets/players/yarvel_page_view.h"
#include "widgets/spare/tutorial_overlay.h"

using namespace engine;
using namespace lobby;

namespace {

constexpr char kAskFriends[] = "invitefriendsfreechips_btn.png";
constexpr char kVideoNotReady[] = "watchvideofreechips_disabled_btn.png";

TEST(RewardsStrip, ShowsAvailableRewardsAndClosesOnATouchOutside) {
    LobbyWorld world;
    const auto strip = on_screen::findNode<RewardsStrip>();
    ASSERT_TRUE(strip);
    strip->freeRewardsButtonSelector();
    world.run(0.6f);
    world.savePicture("rewards");
    EXPECT_LT(TestStage::centerOf(*on_screen::find(kVideoNotReady)).x,
              TestStage::centerOf(*on_screen::find(kAskFriends)).x);

    // Without the invite button, the video button is the only one left and moves to the middle of
    // the screen.
    world.lobby().configureRewardsButtons(true, false);
    world.lobby().enableRewardedVideoButton();
    EXPECT_FALSE(world.shows(kAskFriends));
    EXPECT_FLOAT_EQ(TestStage::centerOf(*on_screen::find("watchvideofreechips_btn.png")).x, visibleSize().width / 2);
    world.tap("watchvideofreechips_btn.png");
    EXPECT_TRUE(world.shows(kVideoNotReady)) << "a second tap must not start a second video";

    world.tap("5,000");
    EXPECT_EQ(world.game().store().getCoinStoreSource(), "") << "the strip covers the coins";
    world.tapAt({5, 400});
    world.run(0.6f);
    EXPECT_FALSE(world.shows(kVideoNotReady));
}

TEST(ConfigurableButton, OpensThePromotionLinkOrScreenThatTheServerConfigured) {
    // Each row holds a record and its expected outcome. A promotion of blanks counts as none, so
    // row 1 opens the party dialog directly, while row 2 opens its promotion instead. An external
    // target opens only as a web link: 1 for the https address, 0 for the file address. An unknown
    // type does nothing.
    const struct {
        ConfigurableButtons record;
        bool promotion, party;
        std::size_t links;
    } cases[] = {
        {{.call_to = "playparty", .promotion = "  ", .type = "internal"}, false, true, 0},
        {{.call_to = "playparty", .promotion = "http://127.0.0.1:1/a.png", .type = "internal"}, true, false, 0},
        {{.call_to = "https://quiz.example/", .type = "external"}, false, false, 1},
        {{.call_to = "file:///etc/passwd", .type = "external"}, false, false, 0},
        {{.call_to = "playparty", .type = "other"}, false, false, 0},
    };
    for (const auto& [record, promotion, party, links] : cases) {
        SCOPED_TRACE(record.type + " " + record.call_to + " " + record.promotion);
        LobbyWorld world;
        const auto menu = world.add(create<Menu>(), 101);
        menu->setPosition({320, 400});
        world.tap(*ConfigurableButton::updateWithConfiguration(*menu, {record, {.call_to = "invite"}}));
        EXPECT_EQ(world.game().dialogs().findDialog(DialogSlot::Promotions) != nullptr, promotion);
        EXPECT_EQ(world.game().dialogs().findDialog(DialogSlot::Party) != nullptr, party);
        EXPECT_EQ(world.links.openedLinks().size(), links);
    }
}

TEST(MatchMakingLayer, ShowsFourSeatsAndShufflesTheirAvatarsWhileSearching) {
    ScreenWorld world({.hasEmptyLobby = true});
    world.start();
    const auto layer = world.add(MatchMakingLayer::createMatchMakingLayer());
    layer->showMatchMaking();
    EXPECT_EQ(LobbyWorld::countPictures("playersearching.png"), 4);
    EXPECT_FALSE(world.shows("Searching"));

    layer->shuffleAvatarsWhileSearching();
    world.run(1.5f);
    // Still four after 1.5 seconds: a shuffle must replace the picture of a seat, not add another
    // one. The prefix is spelled as in the picture names.
    EXPECT_EQ(std::ranges::count_if(on_screen::pictures(), [](const auto& name) { return name.starts_with("avtar_"); }),
              4);
}

TEST(PlayerPositions, MiddleIsReservedForTheOwnPlayer) {
    ScreenWorld world({.hasEmptyLobby = true});
    world.start();
    // Indices outside the range, such as 9 and -1, get the x of the last position, 576.
    for (const auto& [index, x] : {std::pair(0, 320), {1, 64}, {3, 448}, {4, 576}, {9, 576}, {-1, 576}}) {
        EXPECT_NEAR(getHolderPosFor(index).x, x, 0.1f) << index;
    }
    // This layer's index 0 is the general index 1. Shifting -1 in the same way would give 0, the
    // reserved middle, so it gets the last position, 4, instead.
    EXPECT_EQ(MatchMakingLayer::getHolderPosFor(0), getHolderPosFor(1)) << "this layer has no own player";
    EXPECT_EQ(MatchMakingLayer::getHolderPosFor(-1), getHolderPosFor(4));
    EXPECT_EQ(getXYPosForSelectedCategories(1, 90), (Vec2{320, 65}));
    EXPECT_EQ(getXYPosForSelectedCategories(3, 90), (Vec2{320, 265}));
}

TEST(PartyTicketAnimation, ShowsTheTicketCostAboveEachPlayer) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToParty();
    world.addPlayer("ann");
    world.addPlayer("bob");
    // The message gives a cost for the own player only, yet 300 must appear three times: for this
    // player, ann and bob. Without robots, nobody else adds to the count.
    const std::string me = makeElement("playerid", world.game().me().myBareJid()) + makeElement("ticketcost", "300");
    world.pushFromTable("broadcast:gameinfo", makeElement("players", makeElement("player", me)));
    PartyRoom room(world.lobby(), {});
    room.initParty(world.lobby(), 3);
    room.showPartyMatchMaking();

    partyBootAnimation(world.lobby(), room, *on_screen::findNode<YarvelPageView>(), {320, 600});
    EXPECT_FALSE(world.shows("PARTY CREATED"));
    world.run(1.6f);
    EXPECT_EQ(world.countTexts("300"), 3);
    world.run(2);
    EXPECT_FALSE(world.shows("coins.png"));
    // The ticket is paid from the shown coins: 5000 - 300 = 4700.
    EXPECT_EQ(world.shownCoins(), 4700);
    EXPECT_EQ(world.playCount("Collecting_Boot"), 2);
}

TEST(MascotAnimation, AllPictureFilesExist) {
    LobbyWorld world;
    // Each() also passes on an empty container, so this checks only the listed frames.
    EXPECT_THAT(createYarvel(world.lobby()).yarvelFrames, testing::Each(testing::IsTrue()));
}

TEST(ServerSwitch, DeletesTheSavedPasswordOnlyWhenTheServerAddressChanges) {
    LobbyWorld world;
    const auto field = [] { return create<EditBox>(Size{100, 40}, makeNineSlice("party_namebox.png")); };
    const ServerSwitch fields{field(), field(), create<Node>()};
    protectedStore().set(keys::kPassword, "secret");
    fields.serverChangePressed();
    EXPECT_EQ(protectedStore().get(keys::kPassword), "secret");

    // Changing the port alone is enough to delete the password. The first press, with untouched
    // fields, had to keep it.
    fields.port->setString("1");
    fields.serverChangePressed();
    EXPECT_EQ(protectedStore().get(keys::kPassword), "");
    EXPECT_EQ(fields.port->string(), "");
}

TEST(BiddingTutorial, IsNotMarkedAsSeenWhenClosedByTheEndOfTheBidding) {
    LobbyWorld world;
    world.goToBidding();
    world.lobby().showBiddingTutorial();
    ASSERT_TRUE(world.waitFor("SELECTED CATEGORIES"));
    // The overlay must be gone once the categories appear, but its disappearance must not count as
    // the player having seen the tutorial.
    EXPECT_FALSE(on_screen::findNode<TutorialOverlay>());
    EXPECT_FALSE(settings().getBool(keys::kBiddingTutorialSeen));
}

}  // namespace
