#pragma once

// What lies over what on a scene's main layer, where several rooms put their nodes. A scene's own nodes have names in
// its room. Of two at the same height the later one is in front.
namespace main_layer_z {
inline constexpr int kPanel = 99;      // under the road, so that what stands on that stays in reach
inline constexpr int kOverPage = 100;  // the road, the stores, a profile, the result
inline constexpr int kFrontPanel = 101;
inline constexpr int kDailyBonus = 102;
inline constexpr int kDialog = 103;  // with the panels that ask like one
inline constexpr int kClouds = 110;  // of a change of scene
inline constexpr int kAchievement = 1001;
inline constexpr int kBanner = 1008;
inline constexpr int kChat = 1099;
inline constexpr int kTutorial = 10000;
}  // namespace main_layer_z
