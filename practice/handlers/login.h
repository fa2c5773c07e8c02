#pragma once

#include "practice/state/request.h"
#include "practice/state/server_state.h"

// Sends the data that a client needs after a login. Handles the requests for the game's configuration, the server's
// time and the migration of a guest account.
namespace practice {

void registerLoginHandlers(ServerState& state, RequestHandlers& handlers);

// Accepts the login, unless its Google token has expired: see ServerVariant::expires_google_tokens.
void handleLogin(ServerState& state, ClientConnection& connection);

// Call this once after each login, when the client sends its first request.
void sendLoginData(ServerState& state, Account& person);

// Asks the person whether to migrate a guest account. Does nothing if the person has already decided, or does not have
// a Google account.
void offerGuestMigration(ServerState& state, Account& person);

}  // namespace practice
