#pragma once

// The lobby's pages.
enum class MenuType { None, GameSelection, MatchMaking, Bidding };

// The buttons of the lobby and of the result screen that look pressed while what they open is open.
namespace menu_tag {
inline constexpr int kAlerts = 491;
inline constexpr int kShare = 716;
inline constexpr int kAchievements = 717;
inline constexpr int kLeaderboard = 718;
}  // namespace menu_tag
