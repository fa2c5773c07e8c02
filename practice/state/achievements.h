#pragma once

#include "practice/state/request.h"
#include "practice/state/server_state.h"

// Achievements are goals that are rewarded with coins. These functions list them, announce a reached goal, and pay the
// reward.
namespace practice {

void registerAchievementHandlers(ServerState& state, RequestHandlers& handlers);

void unlockReachedAchievements(ServerState& state, Account& person);
void unlockNextAchievement(ServerState& state, Account& person);  // even if its goal has not been reached

}  // namespace practice
