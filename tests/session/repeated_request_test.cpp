#include <atomic>

#include "app_world.h"
#include "protocol/account/account_requests.h"
#include "protocol/account/config_requests.h"
#include "session/request.h"

namespace {

constexpr char kRequestNamespace[] = "game:iq:getgameconfig";

class RepeatedRequestTest : public testing::Test {
protected:
    RepeatedRequestTest() {
        world.server.on(kRequestNamespace, [](practice::ClientConnection&, const practice::Element&) {});
    }

    static void fillRequest(game_tasks::GameConfigTask& task, const buzz::Jid& game_server) {
        task.AskForGameConfig(game_server);
    }
    auto requestUntilAccepted() {
        return RequestUntilAccepted<game_tasks::GameConfigTask>(fillRequest, [this](bool ok, const GameConfigStruct&) {
            ++replyCount;
            return ok;
        });
    }
    auto requestOnce() {
        return RequestOnce<game_tasks::GameConfigTask>(fillRequest,
                                                       [this](bool, const GameConfigStruct&) { ++replyCount; });
    }
    practice::ClientConnection& logInAgain() {
        world.logOut();
        return world.logIn();
    }
    // Waits until the missing reply to a request counts as a rejection.
    void waitForTimeout(practice::ClientConnection& player) {
        player.waitUntilClientHasReadAllMessages();  // An unread reply to a ping would end the login.
        const int before = replyCount;
        world.clock.Advance(36'000);
        EXPECT_TRUE(world.waitUntil([&] { return replyCount > before; }));
    }
    void rejectNextRequest(practice::ClientConnection& player) {
        const int before = replyCount;
        player.refuse(player.expectStanza(kRequestNamespace));
        EXPECT_TRUE(world.waitUntil([&] { return replyCount > before; }));
    }
    // Advances the time. Returns the number of requests that the server has received since the login.
    std::size_t requestCountAfter(practice::ClientConnection& player, float seconds) {
        world.stage.step(seconds);
        // The first round creates a pending request, and the second round sends it.
        for (int turn = 0; turn < 2; ++turn) {
            std::atomic<bool> done = false;
            world.app->GetJabber().StartNotifierTask([&] { done = true; });
            EXPECT_TRUE(world.waitUntil([&] { return done.load(); }));
        }
        player.waitUntilClientHasReadAllMessages();
        return player.receivedStanzas(kRequestNamespace).size();
    }

    AppWorld world;
    int replyCount = 0;
};

TEST_F(RepeatedRequestTest, WaitsLongerAfterEachRejectionUntilTheNextLogin) {
    auto asking = requestUntilAccepted();
    practice::ClientConnection* player = &world.logIn();
    std::size_t asked = 1;
    for (const float pause : {1, 2, 4}) {
        rejectNextRequest(*player);
        EXPECT_EQ(requestCountAfter(*player, pause * 0.9f), asked);
        EXPECT_EQ(requestCountAfter(*player, pause * 0.2f), ++asked);
    }
    rejectNextRequest(*player);
    player = &logInAgain();
    EXPECT_EQ(requestCountAfter(*player, 1000), 1u) << "the next login does not wait until the delay is over";
    player = &logInAgain();  // The last request was never answered.
    rejectNextRequest(*player);
    EXPECT_EQ(requestCountAfter(*player, 1.1f), 2u);
    player->answer(player->expectStanza(kRequestNamespace));
    EXPECT_TRUE(world.waitUntil([&] { return asking->IsFinished(); }));
    EXPECT_EQ(replyCount, 6);
    EXPECT_EQ(requestCountAfter(logInAgain(), 1000), 0u);
}

TEST_F(RepeatedRequestTest, StopsWhenItsOwnerIsDestroyedOrTheAccountChanges) {
    practice::ClientConnection* player = &world.logIn();
    auto asking = requestUntilAccepted();
    rejectNextRequest(*player);
    asking = nullptr;
    EXPECT_EQ(requestCountAfter(*player, 1000), 1u);

    asking = requestUntilAccepted();
    world.logOut();
    world.app->account().SelectGoogleAccount("4711", "token");
    practice::ClientConnection& google = world.logIn();
    EXPECT_TRUE(asking->IsFinished());
    EXPECT_EQ(requestCountAfter(google, 1000), 0u);
}

TEST_F(RepeatedRequestTest, AcceptsAReplyThatArrivesAfterTheTimeout) {
    practice::ClientConnection& player = world.logIn();
    const auto asking = requestUntilAccepted();
    const practice::Element first = player.expectStanza(kRequestNamespace);
    waitForTimeout(player);
    EXPECT_EQ(requestCountAfter(player, 1.1f), 2u);
    player.answer(first);
    EXPECT_TRUE(world.waitUntil([&] { return asking->IsFinished(); }));
    player.answer(player.expectStanza(kRequestNamespace));
    EXPECT_EQ(requestCountAfter(player, 1000), 2u);
    EXPECT_EQ(replyCount, 2) << "the time-out and the first reply";
}

TEST_F(RepeatedRequestTest, LateRejectionCountsOnlyIfItIsFinal) {
    constexpr char kMigration[] = "yarvel:iq:migrate";
    world.server.on(kMigration, [](practice::ClientConnection&, const practice::Element&) {});
    practice::ClientConnection& player = world.logIn();
    const auto asking = RequestWithRetryLimit<game_tasks::UserMigrateNotifierTask>(
        [](auto& task, const buzz::Jid& game_server) { task.UserMigrateNotifier(game_server, "guest", true); },
        [this](bool, const auto&) { ++replyCount; });
    const practice::Element first = player.expectStanza(kMigration);
    waitForTimeout(player);
    world.stage.step(1.1f);
    const practice::Element second = player.expectStanza(kMigration);
    waitForTimeout(player);
    player.refuse(first, "<error code='500'/>");
    player.refuse(second, "<error code='400'/>");
    EXPECT_TRUE(world.waitUntil([&] { return asking->IsFinished(); }));
    EXPECT_EQ(replyCount, 3) << "two time-outs and the final rejection";
}

TEST_F(RepeatedRequestTest, OneTimeRequestIsNotRepeatedAfterARejectionOrALostReply) {
    auto refused = requestOnce();
    practice::ClientConnection* player = &world.logIn();
    rejectNextRequest(*player);
    EXPECT_EQ(requestCountAfter(*player, 1000), 1u);
    EXPECT_TRUE(refused->IsFinished());

    const auto unanswered = requestOnce();
    player->expectStanza(kRequestNamespace);
    EXPECT_EQ(requestCountAfter(logInAgain(), 1000), 0u);
}

TEST_F(RepeatedRequestTest, RequestWithARetryLimitIsRepeatedOnlyAfterTemporaryErrors) {
    world.logIn();
    const std::pair<const char*, int> cases[] = {
        {"", 10}, {"<error code='500'/>", 10}, {"<error code='400' type='wait'/>", 10}, {"<error code='400'/>", 1}};
    for (const auto& [error, most] : cases) {
        world.server.on("yarvel:iq:migrate",
                        [error = error](practice::ClientConnection& player, const practice::Element& request) {
                            player.refuse(request, error);
                        });
        replyCount = 0;
        const auto asking = RequestWithRetryLimit<game_tasks::UserMigrateNotifierTask>(
            [](auto& task, const buzz::Jid& game_server) { task.UserMigrateNotifier(game_server, "guest", true); },
            [this](bool, const auto&) { ++replyCount; });
        for (int asked = 1; asked <= most; ++asked) {
            EXPECT_FALSE(asking->IsFinished()) << error;
            ASSERT_TRUE(world.waitUntil([&] { return replyCount == asked; })) << error;
            world.stage.step(65);  // longer than the longest delay between two requests
        }
        EXPECT_TRUE(asking->IsFinished()) << error;
    }
}

}  // namespace
