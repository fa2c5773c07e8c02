#pragma once

#include "app/device/chapter.h"

// The player of a story comes back to a game that has gone on without them, and the server is slow to tell of it, or
// its table does not let them in.
class Returns : private Chapter {
public:
    using Chapter::Chapter;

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
};
