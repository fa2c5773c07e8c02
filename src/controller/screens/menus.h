#pragma once

// The pages of the lobby.
enum class MenuType { None, GameSelection, MatchMaking, Bidding };

// Tags of buttons in the lobby. A button that opens a panel looks pressed while this panel is open.
namespace menu_tag {
inline constexpr int kAlerts = 491;
inline constexpr int kShare = 716;
inline constexpr int kAchievements = 717;
inline constexpr int kLeaderboard = 718;
}  // namespace menu_tag
