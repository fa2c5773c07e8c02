#pragma once

// The measures that several parts of the lobby share, and what lies over what.
namespace lobby {

inline constexpr float roadLayerHeight = 170;
inline constexpr float roadYelloLayerHeight = 7;

// All of these are children of the lobby's layer. The controller's panels lie at 99, so that the road and what stands
// on it stay in reach over them; its dialogs lie at 103, and the clouds of a scene change at 110.
namespace z {
inline constexpr int kWorld = -1;
inline constexpr int kPage = 0;  // the party room, the bidding
inline constexpr int kHeader = 1;
inline constexpr int kPot = 10;
inline constexpr int kSeats = 50;
inline constexpr int kTopStrip = 97;
inline constexpr int kSelection = 98;
inline constexpr int kRoad = 100;
inline constexpr int kOnRoad = 100;
inline constexpr int kOverPage = 100;  // the rewards strip, the block on touches, the result
inline constexpr int kTutorial = 10000;
}  // namespace z

}  // namespace lobby
