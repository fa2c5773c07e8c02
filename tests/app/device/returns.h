#pragma once

#include "app/device/life.h"
#include "app/referee.h"
#include "app/visitor.h"
#include "practice/house/chance.h"
#include "screens/screen_world.h"

// The player of a story comes back to a game that has gone on without them, and the server is slow to tell of it, or
// its table does not let them in.
class Returns {
public:
    Returns(ScreenWorld& world, Visitor& visitor, Referee& referee, practice::Chance& dice, Life& life)
        : world_(world), visitor_(visitor), referee_(referee), dice_(dice), life_(life) {}

    void startUninformed();  // and go on as if there were no game
    void startByCreatingParty();
    void sleepThroughResult();  // into the next game
    void beKeptOut();           // for long

private:
    void restart();
    void makeServerSlowToTell();
    void followPartyLink();
    void waitInGame();
    void useGameSelection();
    void complain(const char* what) const;  // unless the referee has

    ScreenWorld& world_;
    Visitor& visitor_;
    Referee& referee_;
    practice::Chance& dice_;
    Life& life_;
};
