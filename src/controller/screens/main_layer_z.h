#pragma once

// The z order of the nodes on a scene's main layer, for nodes that several modules add. Each scene defines the z order
// of its own nodes in its module. Of two nodes with the same z, the one that was added later is in front.
namespace main_layer_z {
inline constexpr int kPanel = 99;        // below the lobby's road, so that the buttons on the road can still be tapped
inline constexpr int kForeground = 100;  // for example the road, the stores and the result screen
inline constexpr int kFrontPanel = 101;
inline constexpr int kDailyBonus = 102;
inline constexpr int kDialog = 103;  // also the panels that look like a dialog: relearning and paywall
inline constexpr int kClouds = 110;  // the clouds that cover a scene change
inline constexpr int kAchievement = 1001;
inline constexpr int kBanner = 1008;
inline constexpr int kChat = 1099;
inline constexpr int kTutorial = 10000;
}  // namespace main_layer_z
