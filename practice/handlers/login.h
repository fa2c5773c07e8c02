#pragma once

#include "practice/state/request.h"
#include "practice/state/server_state.h"

// Handles the requests that a client sends between its login and the lobby.
namespace practice {

void registerLoginHandlers(ServerState& state, RequestHandlers& handlers);

// Call this once after each login, when the client sends its first request. Before that, the client has no record of
// its own player, and cannot read this data.
void sendLoginData(ServerState& state, Account& person);

// Asks the person whether to migrate a guest account, if the person has not yet decided.
void offerGuestMigration(ServerState& state, Account& person);

}  // namespace practice
