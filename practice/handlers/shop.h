#pragma once

#include "practice/state/request.h"
#include "practice/state/server_state.h"

// Handles purchases and rewards, which give coins, energy, power-ups and tournament tickets. Each receipt is accepted
// once, without a check of its signature.
namespace practice {

void registerShopHandlers(ServerState& state, RequestHandlers& handlers);

void sendProductPictureUrls(ServerState& state, const Account& person);
void sendEnergyItems(ServerState& state, Account& person);
void addEnergy(ServerState& state, Account& person, int energy);  // can exceed the person's capacity

}  // namespace practice
