#pragma once

#include <gtest/gtest.h>

#include "app/consistency_checker.h"
#include "app/device/player_routine.h"
#include "app/simulated_player.h"
#include "practice/state/random_source.h"
#include "screens/screen_world.h"

// The base class of the parts of a story. It holds the objects that all parts use.
class StoryPart {
public:
    StoryPart(ScreenWorld& world, SimulatedPlayer& player, ConsistencyChecker& checker, practice::RandomSource& random,
              PlayerRoutine& routine)
        : world_(world), player_(player), checker_(checker), random_(random), routine_(routine) {}

protected:
    void reportError(const char* description) const {  // Does nothing if the checker has already found an error.
        if (checker_.hasNoError()) ADD_FAILURE() << description << player_.describeSituation();
    }

    ScreenWorld& world_;
    SimulatedPlayer& player_;
    ConsistencyChecker& checker_;
    practice::RandomSource& random_;
    PlayerRoutine& routine_;
};
