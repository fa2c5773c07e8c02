/*
 * Runs SpareMessages on top of a real session, while the practice server supplies the replies and
 * pushes. Results come back as signals, which SignalRecorder turns into text. Where a reply
 * travels through the server, the tests wait until the expected text appears, because the posted
 * functions run during that wait. The location and ping tests instead watch the state of the login
 * itself.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "platform/device/location_manager.h"
#include "session/session_world.h"
#include "session/spare/spare_messages.h"

namespace {

// Each slot overwrites the same text, so consecutive steps need different expected texts.
// Otherwise a wait would succeed on the signal of the step before.
struct SignalRecorder : sigslot::has_slots<> {
    void onPromotionalGames(const std::vector<PromotionalGame>& games) {
        lastSignal = std::to_string(games.size()) + " games";
    }
    void onId(const std::string& id) { lastSignal = id; }
    void onFriendList(const CFriendStore::Friends& leaders) {
        lastSignal = std::to_string(leaders.size()) + " leaders";
    }
    void onFriendChanged(const CFriendStore::Friend& known) { lastSignal = known->status(); }
    std::string lastSignal;
};

TEST(PromotionsAndInvitations, ReportTheServersReplies) {
    SessionWorld world;
    practice::ClientConnection& server = world.logIn();
    SpareMessages spare(*world.session);
    SignalRecorder listener;
    const auto isReported = [&](const std::string& text) {
        return world.waitUntil([&] { return listener.lastSignal == text; });
    };

    spare.SignalGamePromotions.connect(&listener, &SignalRecorder::onPromotionalGames);
    spare.GetPromotionalGames();
    server.answer(server.expectStanza("game:iq:promotions"), "<query xmlns='game:iq:promotions'/>");
    EXPECT_TRUE(isReported("0 games"));

    spare.SignalFacebookInvitationError.connect(&listener, &SignalRecorder::onId);
    spare.SendFacebookInvitation("7", "id-1");
    server.refuse(server.expectStanza("game:iq:facebook:invitation"));
    EXPECT_TRUE(isReported("id-1"));

    spare.SignalStoreFriendList.connect(&listener, &SignalRecorder::onFriendList);
    // Called directly instead of through the server, so the signal has been sent when the call
    // returns and no wait is needed.
    spare.OnLeaderBoardReceived(true,
                                {.leaders = {{.user = "ben@quiz.test"}, {.user = world.settings.user + "@quiz.test"}}});
    EXPECT_EQ(listener.lastSignal, "1 leaders");  // The player's own entry is not counted.
    // The stored board keeps both entries. Just the signal leaves out the player's own.
    EXPECT_EQ(spare.GetFriendsLeaderBoard().size(), 2);
}

TEST(FriendStatus, FriendListIsClearedAfterALogout) {
    SessionWorld world;
    practice::ClientConnection& server = world.logIn();
    SpareMessages spare(*world.session);
    SignalRecorder listener;
    spare.SignalFriendStatus.connect(&listener, &SignalRecorder::onFriendChanged);
    // Contacts identify the player by the account name without its first three characters. The
    // push below includes this entry, yet the list must hold one friend, not two.
    const std::string me = world.settings.user.substr(3);
    // The second push changes the status of the same friend, which must update the entry and not
    // add another.
    for (const std::string status : {"away", "online"}) {
        server.push("<query xmlns='quobi:game:contacts'><friend><fb_id>7</fb_id><status>" + status +
                    "</status></friend><friend><fb_id>" + me + "</fb_id></friend><end/></query>");
        EXPECT_TRUE(world.waitUntil([&] { return listener.lastSignal == status; }));
    }
    EXPECT_EQ(spare.GetFriendList().size(), 1);

    world.session->DoLogout(false);
    world.waitForLogout();
    EXPECT_TRUE(spare.GetFriendList().empty());
}

TEST(LocationLogin, LogsInAsSoonAsTheLocationIsKnown) {
    SessionWorld world;
    const auto answer = [] { quobi::LocationManager::getInstance()->updateLocation(true, "48.1", "11.6"); };
    // The temporary object is destroyed at the end of this statement, before the location arrives.
    SpareMessages(*world.session).TrackLocationAndLogin();
    answer();
    EXPECT_EQ(world.session->GetJabberState(), 0) << "the object that requested the location was destroyed";

    // Makes the location unknown again.
    quobi::LocationManager::getInstance()->updateLocation(true, "0.0", "0.0");
    SpareMessages spare(*world.session);
    spare.TrackLocationAndLogin();
    // The location is unknown again, so the login must wait for the answer.
    EXPECT_EQ(world.session->GetJabberState(), 0);
    answer();
    EXPECT_TRUE(world.waitUntil([&] { return world.loginCount == 1; }));
    EXPECT_EQ(world.settings.location.latitude, "48.1");
}

bool isSinglePing(const practice::Element& ping) { return ping.attribute("id") == "pingx"; }

TEST(SinglePing, DisconnectsWhenTheServerDoesNotReply) {
    SessionWorld world;
    // Registered before the login so that ordinary pings are answered from the start. Just the
    // single ping stays without a reply, so it alone can cause the logout.
    world.server.on("google:relay", [](practice::ClientConnection& player, const practice::Element& ping) {
        if (!isSinglePing(ping)) player.answer(ping);
    });
    const practice::ClientConnection& server = world.logIn();
    SpareMessages spare(*world.session);
    spare.StartSinglePing();
    ASSERT_TRUE(
        world.waitUntil([&] { return std::ranges::any_of(server.receivedStanzas("google:relay"), isSinglePing); }));
    // Lets the login's thread finish its work on the ping before the clock moves, so that the
    // whole advance counts as waiting time.
    world.waitForLoginThread();
    world.clock.Advance(20000);
    EXPECT_EQ(world.waitForLogout(), "0 0 stay out");
}

}  // namespace
