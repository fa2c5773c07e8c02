#pragma once

#include <cstdint>

#include "lobby/flow/lobby_pages.h"

namespace lobby {

// The ways back: from a table to the game selection, and from there out of the game. Only a public table that still
// waits for players, as the server has confirmed, is left without a question.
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
    std::int64_t backbuttonTimer_ = 0;  // the last press that could have been the first of two
};

}  // namespace lobby
