#pragma once

#include "practice/house/house.h"
#include "practice/house/request.h"

// Handles purchases and rewards, which give coins, energy, power-ups and tournament tickets. Each receipt is accepted
// once, without a check of its signature.
namespace practice {

void routeShop(House& house, Routes& routes);

void tellProductPictures(House& house, const Account& person);
void tellEnergyItems(House& house, Account& person);
void giveEnergy(House& house, Account& person, int energy);  // can exceed the person's capacity

}  // namespace practice
