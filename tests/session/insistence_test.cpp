/*
 * Checks when a request is repeated after a refusal, a lost login or a change of the account. The
 * server is told to ignore the game configuration request, so the tests themselves decide when it
 * is refused or answered. They alternate between refuse, which waits for the callback, and
 * askedAfter, which moves the time and counts the requests of the current login. The last test
 * uses another request, which the server refuses by itself.
 */
#include <atomic>

#include "app_world.h"
#include "protocol/account/account_requests.h"
#include "protocol/account/config_requests.h"
#include "session/request.h"

namespace {

constexpr char kTopic[] = "game:iq:getgameconfig";

class Insisting : public testing::Test {
protected:
    Insisting() {
        world.server.on(kTopic, [](practice::Player&, const practice::Element&) {});
    }

    static void ask(game_tasks::GameConfigTask& task, const buzz::Jid& game_server) {
        task.AskForGameConfig(game_server);
    }
    auto untilGranted() {
        // The result of the callback decides whether the asking goes on: a refusal returns false,
        // so the request is repeated.
        return Insist<game_tasks::GameConfigTask>(ask, [this](bool ok, const GameConfigStruct&) {
            ++answers;
            return ok;
        });
    }
    auto untilSent() {
        return InsistOnSending<game_tasks::GameConfigTask>(ask, [this](bool, const GameConfigStruct&) { ++answers; });
    }
    practice::Player& logInAgain() {
        world.logOut();
        return world.logIn();
    }
    void refuse(practice::Player& player) {
        // Waiting for the callback matters, because askedAfter could otherwise move the time
        // before the client knows of the refusal.
        const int before = answers;
        player.refuse(player.expect(kTopic));
        EXPECT_TRUE(world.until([&] { return answers > before; }));
    }
    // Advances the time. Returns the number of requests that the server has received since the login.
    std::size_t askedAfter(practice::Player& player, float seconds) {
        world.stage.step(seconds);
        // The first round creates a pending request, and the second round sends it.
        for (int turn = 0; turn < 2; ++turn) {
            std::atomic<bool> done = false;
            world.app->GetJabber().StartNotifierTask([&] { done = true; });
            EXPECT_TRUE(world.until([&] { return done.load(); }));
        }
        player.catchUp();
        return player.heard(kTopic).size();
    }

    AppWorld world;
    // The callbacks write to this counter through the fixture. The objects that call them are
    // locals of the tests, so they are gone before it.
    int answers = 0;
};

TEST_F(Insisting, AsksEverMoreSeldomAndInTheNextLoginAtOnce) {
    auto asking = untilGranted();
    practice::Player* player = &world.logIn();
    std::size_t asked = 1;
    for (const float pause : {1, 2, 4}) {
        refuse(*player);
        // For a pause of 2 seconds, nothing new has arrived after 1.8 seconds, and the third
        // request is there after 2.2 seconds.
        EXPECT_EQ(askedAfter(*player, pause * 0.9f), asked);
        EXPECT_EQ(askedAfter(*player, pause * 0.2f), ++asked);
    }
    refuse(*player);
    player = &logInAgain();
    EXPECT_EQ(askedAfter(*player, 1000), 1u) << "the pause has ended with its login";
    player = &logInAgain();  // The last request was never answered.
    refuse(*player);
    // The pauses start again at 1 second in the new login.
    EXPECT_EQ(askedAfter(*player, 1.1f), 2u);
    player->answer(player->expect(kTopic));
    EXPECT_TRUE(world.until([&] { return asking->IsOver(); }));
    // Four refusals in the first login, one refusal and one answer in the third. The request that
    // was lost with the second login did not call the callback.
    EXPECT_EQ(answers, 6);
    EXPECT_EQ(askedAfter(logInAgain(), 1000), 0u);
}

TEST_F(Insisting, EndsWithItsOwnerAndWithTheAccount) {
    practice::Player* player = &world.logIn();
    auto asking = untilGranted();
    refuse(*player);
    // Destroying the object ends the asking, so the count stays at the one request that was
    // refused.
    asking = nullptr;
    EXPECT_EQ(askedAfter(*player, 1000), 1u);

    asking = untilGranted();
    world.logOut();
    // A new login of the same account would continue the asking, but another account ends it.
    world.app->account().ChooseGoogle("4711", "token");
    practice::Player& google = world.logIn();
    EXPECT_TRUE(asking->IsOver());
    EXPECT_EQ(askedAfter(google, 1000), 0u);
}

TEST_F(Insisting, RepeatsWhatPaysOnlyIfItWasNeverSent) {
    auto refused = untilSent();
    practice::Player* player = &world.logIn();
    refuse(*player);
    EXPECT_EQ(askedAfter(*player, 1000), 1u);
    EXPECT_TRUE(refused->IsOver());

    const auto unanswered = untilSent();
    // Makes sure that the request has reached the server before the logout. Its result is then
    // unknown, so it must not be repeated.
    player->expect(kTopic);
    EXPECT_EQ(askedAfter(logInAgain(), 1000), 0u);
}

TEST_F(Insisting, AsksSomeMinutesForWhatIsDoneOnceUnlessTheNoIsFinal) {
    world.logIn();
    // Each case has an error and the number of requests until the client gives up. Code 400 alone
    // is final after one request, but with type "wait" it is repeated like code 500.
    const std::pair<const char*, int> cases[] = {
        {"", 9}, {"<error code='500'/>", 9}, {"<error code='400' type='wait'/>", 9}, {"<error code='400'/>", 1}};
    for (const auto& [error, most] : cases) {
        world.server.on("yarvel:iq:migrate",
                        [error = error](practice::Player& player, const practice::Element& request) {
                            player.refuse(request, error);
                        });
        answers = 0;
        const auto asking = InsistForMinutes<game_tasks::UserMigrateNotifierTask>(
            [](auto& task, const buzz::Jid& game_server) { task.UserMigrateNotifier(game_server, "guest", true); },
            [this](bool, const auto&) { ++answers; });
        for (int asked = 1; asked <= most; ++asked) {
            EXPECT_FALSE(asking->IsOver()) << error;
            ASSERT_TRUE(world.until([&] { return answers == asked; })) << error;
            world.stage.step(130);  // longer than the longest delay between two requests
        }
        EXPECT_TRUE(asking->IsOver()) << error;
    }
}

}  // namespace
