#pragma once

#include <vector>

#include "practice/state/server_state.h"
#include "practice/tables/seat.h"

// Extra rounds. A game contains them only if a person has requested them on the web page that the promotion button in
// the lobby opens.
namespace practice {

// Inserts an advertisement and a survey after the first round.
void addExtraRounds(std::vector<Round>& rounds, ServerState& state);

}  // namespace practice
