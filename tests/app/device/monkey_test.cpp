#include "app/device/monkey.h"

#include "app/referee.h"
#include "app/trial.h"
#include "app/visitor.h"
#include "engine/core/random.h"

namespace {

constexpr int kStepsOfOneInstallation = 3000;

ScreenWorld::Options circumstances(std::uint64_t seed) {
    const engine::Size screen = seed % 3 == 0 ? sight::kTallScreen : sight::kUsualScreen;
    ScreenWorld::Options options{
        .house = {.seed = seed, .shape = {.slowest_answer = 6, .questions = 3}, .notices = seed % 2 == 0},
        .screen = screen,
        .lockstep = true};
    if (seed % 25 == 10) options.view = [screen] { return sight::makeSparingWindow(screen, 20); };
    return options;
}

void watch(Visitor& visitor, Referee& referee, float seconds) {
    for (float watched = 0; watched < seconds; watched += Visitor::kGlance) {
        visitor.play();
        referee.watch();
        ASSERT_TRUE(referee.verdict());
    }
}

// Runs the monkey. Stops it from time to time and checks that the game still works.
void letLoose(std::uint64_t seed, int steps) {
    practice::Chance dice(~seed);
    engine::seedRandom(seed);
    JavaDevice phone;
    ScreenWorld world(circumstances(seed));
    if (seed % 4 == 3) world.logInWithFacebook();
    ASSERT_TRUE(world.until([&] { return world.house().online() > 0; })) << "no login";
    Monkey monkey(world, phone, seed);
    Visitor visitor(world, dice);

    while (steps > 0) {
        for (auto burst = dice.between(100, 1200); burst > 0 && steps > 0; --burst, --steps) monkey.step();
        monkey.letGo();
        visitor.wait(5);  // After this time, its last back key no longer counts as the first of two.
        monkey.letGo();
        ASSERT_TRUE(visitor.goHome());

        // Uses a new checker, because nobody knows which seats the monkey has requested. Some of the repeated pushes
        // were false, such as the end of a table. A new login corrects the state of the game.
        world.house().cutLine();
        visitor.wait(5);
        ASSERT_TRUE(visitor.goHome());
        Referee referee(world, visitor);
        world.house().setCoins(5000);
        ASSERT_NO_FATAL_FAILURE(watch(visitor, referee, 10));
        referee.playerAsksForSeat();
        ASSERT_TRUE(visitor.sitDown(Visitor::Mode::Public));
        // The next steps start in the middle of a game, because the monkey seldom gets that far.
        ASSERT_NO_FATAL_FAILURE(watch(visitor, referee, dice.oneOf<float>({1, 30, 40, 90})));
    }
}

TEST(Monkey, StepsAtRandomCrashNothingAndLeaveAWayHomeToAPlayButtonThatWorks) {
    const int steps = trial::length(1000);
    std::uint64_t seed = trial::seed();
    for (int done = 0; done < steps; ++seed) {
        SCOPED_TRACE("QUIZ_SEED=" + std::to_string(seed));
        trial::report(std::to_string(done) + " steps; next is seed " + std::to_string(seed));
        const int next = std::min(steps - done, kStepsOfOneInstallation);
        letLoose(seed, next);
        done += next;
    }
    trial::report(std::to_string(steps) + " steps");
}

}  // namespace
