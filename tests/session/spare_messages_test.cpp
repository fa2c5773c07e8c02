#include <gtest/gtest.h>

#include <algorithm>

#include "platform/device/location_manager.h"
#include "session/session_world.h"
#include "session/spare/spare_messages.h"

namespace {

struct Listener : sigslot::has_slots<> {
    void hearGames(const std::vector<PromotionalGame>& games) { heard = std::to_string(games.size()) + " games"; }
    void hearId(const std::string& id) { heard = id; }
    void hearLeaders(const CFriendStore::Friends& leaders) { heard = std::to_string(leaders.size()) + " leaders"; }
    void hearStatus(const CFriendStore::Friend& known) { heard = known->status(); }
    std::string heard;
};

TEST(SpareMessages, AskAndHear) {
    SessionWorld world;
    practice::Player& server = world.logIn();
    SpareMessages spare(*world.session);
    Listener listener;
    const auto hears = [&](const std::string& text) { return world.until([&] { return listener.heard == text; }); };

    spare.SignalGamePromotions.connect(&listener, &Listener::hearGames);
    spare.GetPromotionalGames();
    server.answer(server.expect("game:iq:promotions"), "<query xmlns='game:iq:promotions'/>");
    EXPECT_TRUE(hears("0 games"));

    spare.SignalFacebookInvitationError.connect(&listener, &Listener::hearId);
    spare.SendFacebookInvitation("7", "id-1");
    server.refuse(server.expect("game:iq:facebook:invitation"));
    EXPECT_TRUE(hears("id-1"));

    spare.SignalStoreFriendList.connect(&listener, &Listener::hearLeaders);
    spare.OnLeaderBoardReceived(true,
                                {.leaders = {{.user = "ben@quiz.test"}, {.user = world.settings.user + "@quiz.test"}}});
    EXPECT_EQ(listener.heard, "1 leaders");  // The player's own entry is not counted.
    EXPECT_EQ(spare.GetFriendsLeaderBoard().size(), 2);
}

TEST(SpareMessages, KeepTheFriendsOfOneLogin) {
    SessionWorld world;
    practice::Player& server = world.logIn();
    SpareMessages spare(*world.session);
    Listener listener;
    spare.SignalFriendStatus.connect(&listener, &Listener::hearStatus);
    const std::string me = world.settings.user.substr(3);
    for (const std::string status : {"away", "online"}) {
        server.push("<query xmlns='quobi:game:contacts'><friend><fb_id>7</fb_id><status>" + status +
                    "</status></friend><friend><fb_id>" + me + "</fb_id></friend><end/></query>");
        EXPECT_TRUE(world.until([&] { return listener.heard == status; }));
    }
    EXPECT_EQ(spare.GetFriendList().size(), 1);

    world.session->DoLogout(false);
    world.nextEnd();
    EXPECT_TRUE(spare.GetFriendList().empty());
}

TEST(SpareMessages, LogInWithThePlace) {
    SessionWorld world;
    const auto answer = [] { quobi::LocationManager::getInstance()->updateLocation(true, "48.1", "11.6"); };
    SpareMessages(*world.session).TrackLocationAndLogin();
    answer();
    EXPECT_EQ(world.session->GetJabberState(), 0) << "nobody waits for it any more";

    // Makes the location unknown again.
    quobi::LocationManager::getInstance()->updateLocation(true, "0.0", "0.0");
    SpareMessages spare(*world.session);
    spare.TrackLocationAndLogin();
    EXPECT_EQ(world.session->GetJabberState(), 0);
    answer();
    EXPECT_TRUE(world.until([&] { return world.logins == 1; }));
    EXPECT_EQ(world.settings.location.latitude, "48.1");
}

bool isSinglePing(const practice::Element& ping) { return ping.attribute("id") == "pingx"; }

TEST(SpareMessages, APingWithoutAnswerEndsTheLogin) {
    SessionWorld world;
    world.server.on("google:relay", [](practice::Player& player, const practice::Element& ping) {
        if (!isSinglePing(ping)) player.answer(ping);
    });
    const practice::Player& server = world.logIn();
    SpareMessages spare(*world.session);
    spare.StartSinglePing();
    ASSERT_TRUE(world.until([&] { return std::ranges::any_of(server.heard("google:relay"), isSinglePing); }));
    world.catchUp();
    world.clock.Advance(20000);
    EXPECT_EQ(world.nextEnd(), "0 0 stay out");
}

}  // namespace
