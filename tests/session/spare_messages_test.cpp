#include <gtest/gtest.h>

#include <algorithm>

#include "session/session_world.h"
#include "session/spare/spare_messages.h"

namespace {

struct Listener : sigslot::has_slots<> {
    void hearGames(const std::vector<PromotionalGame>& games) { heard = std::to_string(games.size()) + " games"; }
    void hearId(const std::string& id) { heard = id; }
    void hearLeaders(const CFriendStore::Friends& leaders) { heard = std::to_string(leaders.size()) + " leaders"; }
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
    EXPECT_EQ(listener.heard, "1 leaders");  // beside the player
    EXPECT_EQ(world.session->GetFriendsLeaderBoard().size(), 2);

    world.session->Clear(false);
    spare.OnLeaderBoardReceived(true, {});
    EXPECT_EQ(listener.heard, "0 leaders") << "they go with the login";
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
