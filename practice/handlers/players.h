#pragma once

#include "practice/state/request.h"
#include "practice/state/server_state.h"

// Sends the list of friends. Handles requests about vCards, photos, profiles, leaderboards and the knowledge meter.
namespace practice {

void registerPlayerHandlers(ServerState& state, RequestHandlers& handlers);

void sendContacts(ServerState& state, const Account& person);
void sendFriendsWithoutAccount(ServerState& state, const Account& person);
void toggleFriendPresence(ServerState& state, Account& person);

}  // namespace practice
