#pragma once

// Functions for the stores. They need no role of their own.
namespace roles {

class Panels;

bool isEnergyPurchaseLayerVisible(const Panels& panels);
void getChipsForFreeWatchVideoPressed();  // shows the offer wall
inline void handleTransactions() {}

}  // namespace roles
