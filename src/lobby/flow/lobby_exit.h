#pragma once

#include <cstdint>

#include "lobby/flow/lobby_pages.h"

namespace lobby {

// Handles the back key and the back button: they lead from a table to the game selection, and from there out of the
// program. The player must confirm that they want to leave a table, unless it is a public table that still waits for
// players or the tournament is over.
class LobbyExit {
public:
    LobbyExit(const Travel& travel, LobbyPages& pages) : travel_(travel), pages_(pages) {}

    void backKey();
    void gameBackButton();

private:
    void quitAtSecondPress();
    void leaveTable();

    const Travel& travel_;
    LobbyPages& pages_;
    std::int64_t backbuttonTimer_ = 0;  // when the back key was last pressed on the game selection
};

}  // namespace lobby
