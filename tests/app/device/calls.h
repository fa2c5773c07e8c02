#pragma once

#include <string>
#include <vector>

#include "app/device/chapter.h"

// A link or an invitation calls the player of a story to another table at a bad moment: they have yet to see where they
// sit, have no line, or are under way. Often they look for the way out, too.
class Calls : private Chapter {
public:
    using Chapter::Chapter;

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
};
