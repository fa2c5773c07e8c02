#pragma once

#include <string>
#include <vector>

#include "app/device/chapter.h"

// Makes the player of a story follow a link or an invitation to another table at a bad moment: the player does not know
// yet at which table they sit, is offline, or is changing the screen. The player often tries to leave as well.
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

    bool reachSplash();  // Restarts the program during a game.
    bool missBeginning();
    bool reachSearch();  // The game searches for the table whose start the player has missed.
    bool reachResult();
    bool reachBolts();
    bool reachBoltsAndTable();

    bool answerCall();  // Returns true if it leads to a party.
    bool acceptInvitation();
    void lookForWayOut();
    bool goHome();
    void makeServerLate(const char* topic, double seconds);
};
