#pragma once

#include <cstdint>

#include "lobby/flow/lobby_pages.h"

namespace lobby {

// Handles the back key and the back button. They lead from a table to the game selection. There, pressing the back key
// twice ends the program. The player must confirm that they want to leave a table. Exceptions are a public table that
// still waits for players, and a tournament that is over.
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
