#include "app/device/monkey.h"

#include "app/consistency_checker.h"
#include "app/simulated_player.h"
#include "app/stress_run.h"
#include "engine/core/random.h"

namespace {

constexpr int kStepsOfOneInstallation = 3000;

ScreenWorld::Options makeRandomOptions(std::uint64_t seed) {
    const engine::Size screen = seed % 3 == 0 ? on_screen::kTallScreenSize : on_screen::kDefaultScreenSize;
    ScreenWorld::Options options{
        .serverOptions = {.seed = seed,
                          .gameplay = {.max_robot_answer_seconds = 6, .max_questions_per_game = 3},
                          .sends_automatic_notifications = seed % 2 == 0},
        .screenSize = screen,
        .lockstep = true};
    if (seed % 25 == 10) options.makeView = [screen] { return on_screen::makeFrameSkippingWindow(screen, 20); };
    return options;
}

void playAndCheck(SimulatedPlayer& player, ConsistencyChecker& checker, float seconds) {
    for (float watched = 0; watched < seconds; watched += SimulatedPlayer::kLookInterval) {
        player.playOneStep();
        checker.runChecks();
        ASSERT_TRUE(checker.result());
    }
}

// Runs the monkey. Stops it from time to time and checks that the game still works.
void runMonkey(std::uint64_t seed, int steps) {
    practice::RandomSource dice(~seed);
    engine::seedRandom(seed);
    JavaDevice phone;
    ScreenWorld world(makeRandomOptions(seed));
    if (seed % 4 == 3) world.logInWithFacebook();
    ASSERT_TRUE(world.waitUntil([&] { return world.gameServer().onlinePlayerCount() > 0; }))
        << "the player did not log in";
    Monkey monkey(world, phone, seed);
    SimulatedPlayer player(world, dice);

    while (steps > 0) {
        for (auto burst = dice.between(100, 1200); burst > 0 && steps > 0; --burst, --steps) monkey.step();
        monkey.restoreNormalState();
        player.wait(5);  // After this time, its last back key no longer counts as the first of two.
        monkey.restoreNormalState();
        ASSERT_TRUE(player.returnToLobby());

        // Uses a new checker, because nobody knows which seats the monkey has requested. Some of the repeated pushes
        // were false, such as the end of a table. A new login corrects the state of the game.
        world.gameServer().disconnect();
        player.wait(5);
        ASSERT_TRUE(player.returnToLobby());
        ConsistencyChecker checker(world, player);
        world.gameServer().setCoins(5000);
        ASSERT_NO_FATAL_FAILURE(playAndCheck(player, checker, 10));
        checker.allowSeatRequest();
        ASSERT_TRUE(player.joinTable(SimulatedPlayer::Mode::Public));
        // The next steps start in the middle of a game, because the monkey seldom gets that far.
        ASSERT_NO_FATAL_FAILURE(playAndCheck(player, checker, dice.pickOne<float>({1, 30, 40, 90})));
    }
}

TEST(Monkey, PlayerCanStillPlayAGameAfterRandomActions) {
    const int steps = stress_run::length(1000);
    std::uint64_t seed = stress_run::seed();
    for (int done = 0; done < steps; ++seed) {
        SCOPED_TRACE("QUIZ_SEED=" + std::to_string(seed));
        stress_run::report(std::to_string(done) + " steps done, next seed: " + std::to_string(seed));
        const int next = std::min(steps - done, kStepsOfOneInstallation);
        runMonkey(seed, next);
        done += next;
    }
    stress_run::report(std::to_string(steps) + " steps");
}

}  // namespace
