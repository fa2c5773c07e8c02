#pragma once

#include <vector>

#include "practice/state/server_state.h"
#include "practice/tables/seat.h"

// Extra rounds: advertisements and surveys.
namespace practice {

// Inserts an advertisement and a survey after the first round. A game contains them if a person has requested them on
// the web page that the promotion button in the lobby opens.
void addExtraRounds(std::vector<Round>& rounds, ServerState& state);
// Adds a survey after the last round.
void addFinalSurvey(std::vector<Round>& rounds, ServerState& state);

}  // namespace practice
