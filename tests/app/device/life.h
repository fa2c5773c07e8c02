#pragma once

#include "app/referee.h"
#include "app/visitor.h"
#include "practice/house/chance.h"
#include "screens/screen_world.h"

// What the player of a story does between its deeds: bids, answers, deals with dialogs and pages. The referee watches,
// and its first complaint ends all of it.
class Life {
public:
    Life(ScreenWorld& world, Visitor& visitor, Referee& referee, practice::Chance& dice)
        : world_(world), visitor_(visitor), referee_(referee), dice_(dice) {}

    void live(float seconds);
    bool liveUntil(const GameWorld::Condition& condition, float atMostSeconds);
    bool reachGame();    // one that has begun
    void reachSplash();  // of the next program, when it has just logged in

private:
    void answerDialog();
    void closePage();

    ScreenWorld& world_;
    Visitor& visitor_;
    Referee& referee_;
    practice::Chance& dice_;
};
