#pragma once

#include "controller/screens/main_layer_z.h"

// Sizes and z orders for the lobby.
namespace lobby {

inline constexpr float roadLayerHeight = 170;
inline constexpr float roadYelloLayerHeight = 7;

// The z orders of nodes on the lobby's layer. Other modules add nodes to the same layer.
namespace z {
inline constexpr int kScenery = -1;
inline constexpr int kPage = 0;  // the party room and the bidding page
inline constexpr int kHeader = 1;
inline constexpr int kPot = 10;
inline constexpr int kOpponentSlots = 50;
inline constexpr int kTopStrip = 97;
inline constexpr int kSelection = 98;
inline constexpr int kRoad = main_layer_z::kForeground;
inline constexpr int kOnRoad = kRoad;
inline constexpr int kOverPage = kRoad;  // the rewards strip, the layer that blocks touches, and the result
}  // namespace z

}  // namespace lobby
