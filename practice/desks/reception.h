#pragma once

#include "practice/house/house.h"
#include "practice/house/request.h"

// What a client hears and asks between its login and the lobby.
namespace practice {

void routeReception(House& house, Routes& routes);

// Once in each login. The client must have made its own player's record by then, which it has when it first asks.
void welcome(House& house, Account& person);

void offerInheritance(House& house, Account& person);  // of a guest's winnings, if the account may still have them

}  // namespace practice
