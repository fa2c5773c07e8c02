#pragma once

#include "practice/server.h"

namespace practice {

// Gives the server the rules by which a person can play against it. They join here as the game grows, one
// function for each subject; what no rule knows is refused, so that the client does not wait for it.
void playGame(Server& server);

}  // namespace practice
