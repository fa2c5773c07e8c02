#pragma once

#include "practice/house/house.h"
#include "practice/house/request.h"

// Achievements are goals that are rewarded with coins. These functions list them, announce a reached goal, and pay the
// reward.
namespace practice {

void routeAchievements(House& house, Routes& routes);

void announceAchievements(House& house, Account& person);
void unlockNextAchievement(House& house, Account& person);  // even if its goal has not been reached

}  // namespace practice
