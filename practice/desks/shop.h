#pragma once

#include "practice/house/house.h"
#include "practice/house/request.h"

// Where coins, energy, power-ups and tournament tickets come from. Every receipt is believed, once.
namespace practice {

void routeShop(House& house, Routes& routes);

void tellProductPictures(House& house, const Account& person);
void tellEnergyItems(House& house, Account& person);
void giveEnergy(House& house, Account& person, int energy);  // beyond the full measure, too

}  // namespace practice
