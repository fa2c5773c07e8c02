#pragma once

#include <string>
#include <vector>

#include "app/device/life.h"

// A link or an invitation calls the player of a story to another table at a bad moment: they have yet to see where they
// sit, have no line, or are under way. Often they look for the way out, too.
class Calls {
public:
    Calls(ScreenWorld& world, Visitor& visitor, Referee& referee, practice::Chance& dice, Life& life)
        : world_(world), visitor_(visitor), referee_(referee), dice_(dice), life_(life) {}

    void come();

private:
    struct Moment {
        const char* name;
        bool (Calls::*reach)();
    };
    static const std::vector<Moment> kMoments;

    bool reachSplash();  // of a program that leads back into a game
    bool missBeginning();
    bool reachSearch();  // for a game that has begun like that
    bool reachResult();
    bool reachBolts();
    bool reachBoltsAndTable();

    bool answerCall();  // true when it leads to a party
    bool acceptInvitation();
    void lookForWayOut();
    bool goHome();
    void makeServerLate(const char* topic, double seconds);
    void complain(const char* what) const;  // unless the referee has

    ScreenWorld& world_;
    Visitor& visitor_;
    Referee& referee_;
    practice::Chance& dice_;
    Life& life_;
};
