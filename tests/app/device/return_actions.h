#pragma once

#include "app/device/story_part.h"

// Lets the player of a story return to a game that has continued without them. Either the server is slow to report this
// game, or the table does not let the player in.
class ReturnActions : private StoryPart {
public:
    using StoryPart::StoryPart;

    void restartWithDelayedTableInfo();  // The player continues as if no game were running.
    void restartByPartyLink();
    void sleepThroughGameResult();  // The phone wakes during the next game.
    void rejectRejoin();            // The table rejects or ignores the player for a long time.

private:
    void restart();
    void delayOrRejectTableInfo();
    void followPartyLink();
    void checkThatGameStaysOpen();
    void checkGameSelection();
};
