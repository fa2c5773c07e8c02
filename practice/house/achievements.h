#pragma once

#include "practice/house/house.h"
#include "practice/house/request.h"

// Goals with a reward in coins: their list, their banner, and the claim.
namespace practice {

void routeAchievements(House& house, Routes& routes);

void announceAchievements(House& house, Account& person);   // those that have just been reached
void unlockNextAchievement(House& house, Account& person);  // earned or not

}  // namespace practice
