#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string_view>
#include <vector>

#include "protocol/account/accounts.h"
#include "protocol/account/achievements.h"
#include "protocol/game/bids.h"
#include "protocol/game/power_ups.h"
#include "protocol/game/questions.h"
#include "protocol/social/challenges.h"
#include "protocol/social/leaderboards.h"
#include "protocol/social/players.h"
#include "talk/xml_element.h"

// Readers of what more than one message carries in the same words. Each reads the children of the element it gets;
// what only one of those messages says is left to that message.
namespace buzz {

TablePlayer ReadTablePlayer(const XmlElement& player);
// With the names that pushes use: `playerid`, `playername`, `playerlevel`, `playermoney` and so on. Without the status.
YarvelPlayerStruct ReadPlayer(const XmlElement& player);
PLAYER_STATUS ReadPlayerStatus(const XmlElement& player);
// All but the rank, the picture and the trophies.
YarvelLeaderInfoStruct ReadLeader(const XmlElement& leader);

std::vector<YarvelOption> ReadOptions(const XmlElement& question, std::string_view name);
YarvelQuestion ReadQuestion(const XmlElement& question);
YarvelBiddingCategory ReadBiddingCategory(const XmlElement& offer);
std::vector<PowerUPStruct> ReadPowerUpOffers(const XmlElement& parent);

// All but the table's id, for which every message has a name of its own, and what only the push tells.
GameChallengeStruct ReadInvitation(const XmlElement& invitation);
// All but its lock, its second picture and its progress.
AchievementsInfoStruct ReadAchievement(const XmlElement& achievement);
std::map<int, std::int64_t> ReadLoyaltyBonus(const XmlElement& message);  // amounts by day
std::vector<PopUpButton> ReadButtons(const XmlElement& parent, std::string_view name);
// The time that is left and the buttons of the notice.
AccountDeletionRequest ReadAccountDeletion(const XmlElement& query);

}  // namespace buzz
