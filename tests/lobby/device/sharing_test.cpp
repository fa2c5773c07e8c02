/*
 * Plays sharing and the publishing of nearby parties against a simulated device and game server,
 * and judges them by the text of the calls that the device has recorded. One fixture serves both
 * groups of tests under two alias names. Taking the calls also empties the record, so each check
 * sees just what happened since the previous one, and a test discards earlier calls before the
 * step it wants to examine. The crash tests end the program with restart(), change the saved
 * settings and only then call start(), because the new launch has to find them.
 */
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/flow/navigation.h"
#include "controller/play/party.h"
#include "controller/screens/screen_factory.h"
#include "device/java_device.h"
#include "lobby/lobby_world.h"

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

namespace {

class SharingTest : public testing::Test {
protected:
    // Lets the device and the game work in turns, three rounds, because a reply from the device
    // can make the game call the device again. Calls with another prefix are dropped as well, so a
    // later check cannot find them; an empty prefix keeps everything and serves to clear the
    // record.
    std::vector<std::string> takeCallsWithPrefix(const std::string& prefix) {
        for (int round = 0; round < 3; ++round) {
            phone.waitUntilIdle();
            world.processUntilIdle();
        }
        std::vector<std::string> calls = phone.takeCalls();
        std::erase_if(calls, [&](const std::string& call) { return !call.starts_with(prefix); });
        return calls;
    }
    // Taps a button, and returns the calls that ask the phone to share something.
    std::vector<std::string> tapAndShare(std::string_view button) {
        world.tap(button);
        return takeCallsWithPrefix("ShareVia.share");
    }

    // Joins a party and ticks its check box, which must be unticked before. The check also removes
    // the publish call from the record, so that later checks see only new calls.
    void publishNewParty() {
        world.goToParty();
        world.tap(*on_screen::findNode<engine::CheckBox>());
        EXPECT_THAT(takeCallsWithPrefix("NearbyManager.publish"),
                    ElementsAre(HasSubstr(world.gameServer().playerInfo().party_code)));
        world.run(2.5f);
    }
    // The back button only asks for confirmation; the player leaves with "Yes".
    void leaveParty() {
        world.tap(kBackButton);
        world.tap("Yes");
    }

    // Declared before the world, so the device exists when the game starts and is destroyed after
    // it.
    JavaDevice phone;
    LobbyWorld world;
};

using Sharing = SharingTest;
using NearbyParty = SharingTest;

TEST_F(Sharing, ShareButtonInTheLobbySharesTheServersInvitationText) {
    EXPECT_THAT(tapAndShare("share.png"), ElementsAre(HasSubstr("Do you know more than I do?")));
}

TEST_F(Sharing, LinkInAnAlertOpensTheServersPageInsideTheGame) {
    world.gameServer().triggerEvent(practice::ServerEvent::Alerts);
    world.processUntilIdle();
    // The order matters: the alert button opens the list that contains "Read".
    for (const char* target : {"alert.png", "Read"}) world.tap(target);
    const auto& page = world.game().screen().factory().currentPageUrl;
    EXPECT_TRUE(world.waitUntil([&] { return page() == world.gameServer().url("/help"); }));
    EXPECT_THAT(world.links.openedLinks(), IsEmpty());
}

TEST_F(Sharing, ButtonsInThePartyRoomShareThePartyCodeOnEachTap) {
    world.goToParty();
    const auto hasCode = HasSubstr("message=" + world.gameServer().playerInfo().party_code);
    // The second round proves that sharing once does not leave a button disabled.
    for (int time = 0; time < 2; ++time) {
        EXPECT_THAT(tapAndShare("SHARE"), ElementsAre(hasCode));
        EXPECT_THAT(tapAndShare("WHATSAPP"), ElementsAre(AllOf(HasSubstr("shareViaWhatsApp"), hasCode)));
    }

    // An answer that reports a failure shows a message and must not block the button for good, so
    // a later tap reaches the device again.
    phone.setAnswer("ShareVia.shareViaWhatsApp", "5 missing");
    tapAndShare("WHATSAPP");
    EXPECT_TRUE(world.shows("Whatsapp is not installed."));
    world.run(2.5f);
    EXPECT_THAT(tapAndShare("WHATSAPP"), SizeIs(1));
}

TEST_F(Sharing, ShareButtonIsEnabledAgainWhenTheShareDialogReportsNoResult) {
    world.goToParty();
    // With this answer the share counts as still running: the second tap makes no call until the
    // game has gone to the background and come back.
    phone.setAnswer("ShareVia.shareViaWhatsApp", "0");
    EXPECT_THAT(tapAndShare("WHATSAPP"), SizeIs(1));
    EXPECT_THAT(tapAndShare("WHATSAPP"), IsEmpty()) << "the share dialog is still open";
    engine::director().enterBackground();
    engine::director().enterForeground();
    EXPECT_THAT(tapAndShare("WHATSAPP"), SizeIs(1));
}

TEST_F(NearbyParty, IsNoLongerPublishedAfterThePlayerLeavesTheParty) {
    publishNewParty();
    leaveParty();
    EXPECT_THAT(takeCallsWithPrefix("NearbyManager.stopPublish"), Not(IsEmpty()));
}

TEST_F(NearbyParty, IsNoLongerPublishedWhenAnInvitationLeadsToAnotherParty) {
    publishNewParty();
    world.game().party().startTheParty(world.game().table().currentTableId());
    ASSERT_TRUE(
        world.runUntil([&] { return world.gameServer().currentQuestion() && world.game().screen().runningPlay(); }));
    world.run(1);
    // Clears the record, so that a stopPublish found below can only come from the change of party.
    takeCallsWithPrefix("");
    // The previous table does not report its end.
    world.gameServer().interceptOnce(
        "invitereply", [](practice::ClientConnection& connection, const practice::Element& request) {
            // The acceptance is answered first, then the state of the new party is pushed, using
            // the address to which the request was sent.
            connection.answer(request, "<query xmlns='yarvel:iq:invitereply'><accept>yes</accept></query>");
            connection.push(
                "<query xmlns='yarvel:iq:tableinfo'><type>party</type><tablestate>wait_for_players</tablestate>"
                "<party_name>Theirs</party_name><table_invite_password>1111</table_invite_password></query>",
                request.attribute("to"));
        });
    world.gameServer().triggerEvent(practice::ServerEvent::Invitation);
    world.run(1);
    world.tap("acceptbtn.png");
    ASSERT_TRUE(world.runUntil([&] { return world.shows("PARTY CODE"); }));
    world.run(2);
    const std::vector<std::string> calls = takeCallsWithPrefix("NearbyManager.");
    EXPECT_THAT(calls, Contains(HasSubstr("stopPublish")));
    // The dot and the bracket make the pattern match a call of publish itself and not one of
    // stopPublish.
    EXPECT_THAT(calls, Not(Contains(HasSubstr(".publish(")))) << "the admin of the new party has not published it";
}

TEST_F(NearbyParty, IsWithdrawnWhenPublishingCompletesAfterThePlayerHasLeft) {
    publishNewParty();
    leaveParty();
    // Drops the stopPublish call caused by leaving. The late success message must cause another
    // one, as publishing has only now taken effect.
    takeCallsWithPrefix("");
    phone.callNative("NearbyManager.nativeOnPublishSuccess", {"engine.plugin.NearbyManager"});
    EXPECT_THAT(takeCallsWithPrefix("NearbyManager."), ElementsAre(HasSubstr("stopPublish")));
    world.goToParty();
    EXPECT_FALSE(on_screen::findNode<engine::CheckBox>()->isSelected()) << "the next party must not be published";
}

// The server reports only after the player's next request that the player has no seat.
TEST_F(NearbyParty, IsNotPublishedIfThePlayerCreatesItRightAfterACrash) {
    world.restart();
    engine::settings().setBool(keys::kNearbyCheckBox, true);  // The program has crashed while publishing another party.
    // Equal limits make the delay exactly 8 seconds, so the party is created before the answer
    // arrives.
    world.gameServer().setFaultMode({.probability = 1,
                                     .faults = {practice::Fault::DelayRequest},
                                     .topic = "game:iq:activetable",
                                     .min_request_delay_seconds = 8,
                                     .max_request_delay_seconds = 8});
    world.start();
    world.game().party().createAPartyTable();
    ASSERT_TRUE(world.waitFor("FINDING FRIENDS"));
    EXPECT_FALSE(on_screen::findNode<engine::CheckBox>()->isSelected());
    EXPECT_THAT(takeCallsWithPrefix("NearbyManager.publish"), IsEmpty());
}

TEST_F(NearbyParty, IsPublishedAgainAfterACrashOnlyIfItsHostReturns) {
    // Leaves the check box setting on, as a crash would, between the end of the old program and
    // the new launch.
    const auto crashWhilePublishing = [this] {
        world.restart();
        phone.processUntilIdle();  // The device may confirm late that the old program no longer publishes.
        engine::settings().setBool(keys::kNearbyCheckBox, true);
        world.start();
    };
    crashWhilePublishing();
    // A party that the player joins anew must not inherit the setting. The player does not leave
    // it, so the second crash below happens to somebody who still has a seat there.
    world.goToParty();
    EXPECT_FALSE(world.shows("Publishing for Nearby ..."));
    EXPECT_FALSE(on_screen::findNode<engine::CheckBox>()->isSelected());

    world.gameServer().interceptOnce("activetable", [](auto&, const auto&) {});  // delays the return to the party
    crashWhilePublishing();
    world.game().navigation().goBackToGameSelection();
    ASSERT_TRUE(world.waitFor("FINDING FRIENDS"));
    EXPECT_THAT(takeCallsWithPrefix("NearbyManager.publish"),
                ElementsAre(HasSubstr(world.gameServer().playerInfo().party_code)));
    EXPECT_TRUE(on_screen::findNode<engine::CheckBox>()->isSelected());
}

}  // namespace
