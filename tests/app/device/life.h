#pragma once

#include "app/referee.h"
#include "app/visitor.h"
#include "practice/house/chance.h"
#include "screens/screen_world.h"

// Plays between the actions of a story: bids, answers questions, and handles dialogs and pages. The checker runs at the
// same time, and its first error ends the routine.
class Life {
public:
    Life(ScreenWorld& world, Visitor& visitor, Referee& referee, practice::Chance& dice)
        : world_(world), visitor_(visitor), referee_(referee), dice_(dice) {}

    void live(float seconds);
    bool liveUntil(const GameWorld::Condition& condition, float atMostSeconds);
    bool reachGame();
    void reachSplash();  // Returns when the new program has just logged in.

private:
    void answerDialog();
    void closePage();

    ScreenWorld& world_;
    Visitor& visitor_;
    Referee& referee_;
    practice::Chance& dice_;
};
