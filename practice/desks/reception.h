#pragma once

#include "practice/house/house.h"
#include "practice/house/request.h"

// Handles the requests that a client sends between its login and the lobby.
namespace practice {

void routeReception(House& house, Routes& routes);

// Call this once after each login, when the client sends its first request. Before that, the client has no record of
// its own player, and cannot read this data.
void welcome(House& house, Account& person);

// Asks the person whether to migrate a guest account, if the person has not yet decided.
void offerInheritance(House& house, Account& person);

}  // namespace practice
