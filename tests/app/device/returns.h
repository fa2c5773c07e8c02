#pragma once

#include "app/device/chapter.h"

// Lets the player of a story return to a game that has continued without them. Either the server is slow to report this
// game, or the table does not let the player in.
class Returns : private Chapter {
public:
    using Chapter::Chapter;

    void startUninformed();  // The player continues as if no game were running.
    void startByCreatingParty();
    void sleepThroughResult();  // The phone wakes during the next game.
    void beKeptOut();           // The table rejects or ignores the player for a long time.

private:
    void restart();
    void makeServerSlowToTell();
    void followPartyLink();
    void waitInGame();
    void useGameSelection();
};
