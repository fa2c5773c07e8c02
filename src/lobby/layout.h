#pragma once

#include "controller/screens/main_layer_z.h"

// The measures that several parts of the lobby share, and what lies over what.
namespace lobby {

inline constexpr float roadLayerHeight = 170;
inline constexpr float roadYelloLayerHeight = 7;

// All of these are children of the lobby's layer, among what other rooms put there.
namespace z {
inline constexpr int kWorld = -1;
inline constexpr int kPage = 0;  // the party room, the bidding
inline constexpr int kHeader = 1;
inline constexpr int kPot = 10;
inline constexpr int kSeats = 50;
inline constexpr int kTopStrip = 97;
inline constexpr int kSelection = 98;
inline constexpr int kRoad = main_layer_z::kOverPage;
inline constexpr int kOnRoad = kRoad;
inline constexpr int kOverPage = kRoad;  // the rewards strip, the block on touches, the result
}  // namespace z

}  // namespace lobby
