#pragma once

#include <cstdint>
#include <functional>

#include "lobby/flow/lobby_pages.h"

namespace lobby {

// Handles the back key and the back button. They lead from a table to the game selection. There, pressing the back key
// twice within four seconds ends the program. The player must confirm that they want to leave a table, except in a few
// cases, such as a public table that still waits for players.
class LobbyBackNavigation {
public:
    LobbyBackNavigation(const ScrollState& scrollState, LobbyPages& pages) : scrollState_(scrollState), pages_(pages) {}

    void handleBackKey();
    void gameBackButton();

private:
    void quitAppOnSecondBackPress();
    void askToLeaveTable(const std::function<bool()>& isRelevant);
    void leaveTable();

    const ScrollState& scrollState_;
    LobbyPages& pages_;
    std::int64_t lastBackPressTimeSeconds_ = 0;  // when quitAppOnSecondBackPress() was last called
};

}  // namespace lobby
