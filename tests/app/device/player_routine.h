#pragma once

#include "app/consistency_checker.h"
#include "app/simulated_player.h"
#include "practice/state/random_source.h"
#include "screens/screen_world.h"

// Plays between the actions of a story: bids, answers questions, and handles dialogs and pages. The checker runs at the
// same time, and its first error ends the routine.
class PlayerRoutine {
public:
    PlayerRoutine(ScreenWorld& world, SimulatedPlayer& player, ConsistencyChecker& checker,
                  practice::RandomSource& random)
        : world_(world), player_(player), checker_(checker), random_(random) {}

    void playFor(float seconds);
    bool playUntil(const GameWorld::Condition& condition, float maxSeconds);
    bool reachRunningGame();
    void restartToSplash();  // Returns when the new program has just logged in.

private:
    void answerDialog();
    void closePage();

    ScreenWorld& world_;
    SimulatedPlayer& player_;
    ConsistencyChecker& checker_;
    practice::RandomSource& random_;
};
