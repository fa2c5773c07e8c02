/*
 * Tests the lobby for a player who is logged in through Facebook: no login is offered, friends can
 * be asked for energy, and the friend challenge opens. The challenge tests disturb the first
 * playertableinfo request, by refusing it or by holding back its answer, then send the player
 * through a party and tap the button again. A request that never finished properly must not block
 * the next one.
 */
#include "controller/overlays/dialogs.h"
#include "lobby/selection/rewards_strip.h"
#include "lobby_world.h"
#include "practice/server.h"
#include "social/social_test.h"

using namespace engine;

namespace {

constexpr char kChallenge[] = "headtoheadbtn.png";

using FacebookPlayer = SocialTest;

TEST_F(FacebookPlayer, CanAskFriendsForEnergyAndIsOfferedNoLogin) {
    EXPECT_FALSE(world.shows("loginbtn.png"));
    EXPECT_FALSE(world.shows("Get + "));
    EXPECT_FALSE(game().dialogs().findDialog(DialogSlot::EditGuestName));

    on_screen::findNode<lobby::RewardsStrip>()->freeRewardsButtonSelector();
    waitForAnimation();
    world.tap("invitefriendsfreechips_btn.png");
    EXPECT_TRUE(game().dialogs().findDialog(DialogSlot::EnergyByInvite));
    EXPECT_TRUE(settings().getBool(keys::kFreeEnergyClicked));
}

TEST_F(FacebookPlayer, CanOpenTheChallengePanelAfterTheServerRejectedTheFirstRequest) {
    ASSERT_TRUE(world.waitFor("ONLINE", 5));
    world.run(4);
    savePicture("selection-facebook");
    gameServer().refuseOnce("playertableinfo", "Not now");
    world.tap(kChallenge);
    world.run(3);
    // The refusal must leave the panel closed. The party that follows takes the player out of the
    // selection and back before the second try.
    EXPECT_FALSE(isOpen(PanelKind::HeadToHead));

    joinParty();
    world.tap(kBackButton);
    world.tap("Yes");
    world.run(1);
    world.tap(kChallenge);
    EXPECT_TRUE(isOpen(PanelKind::HeadToHead));
}

TEST_F(FacebookPlayer, CanOpenTheFriendChallengeListAgainAfterAParty) {
    ASSERT_TRUE(world.waitFor("ONLINE", 5));
    world.run(4);
    practice::Element request;
    practice::ClientConnection* connection = nullptr;
    // Keeps the request and its connection instead of answering, so the test can choose the moment
    // of the answer. The request is copied because the reference belongs to the handler's call.
    gameServer().interceptOnce("playertableinfo",
                               [&](practice::ClientConnection& from, const practice::Element& asked) {
                                   if (connection) return;
                                   request = asked;
                                   connection = &from;
                               });
    world.tap(kChallenge);
    world.run(0.2f);
    ASSERT_TRUE(connection);
    joinParty();
    // The answer arrives when the player is already at the party, too late for the list that asked
    // for it.
    connection->answer(request, "");
    world.run(1);
    world.tap(kBackButton);
    world.tap("Yes");
    world.run(2);
    const std::size_t before = gameServer().receivedStanzas("playertableinfo").size();
    world.tap(kChallenge);
    world.run(1);
    // Exactly one more request shows that the tap asked the server again and did so once.
    EXPECT_EQ(gameServer().receivedStanzas("playertableinfo").size(), before + 1);
}

}  // namespace
