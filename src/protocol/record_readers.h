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

// Functions that read data which occurs in several messages, such as players and questions. Each function reads the
// children of the given element. The tasks read all other fields themselves.
namespace buzz {

TablePlayer ReadTablePlayer(const XmlElement& player);
// Reads the elements `playerid`, `playername`, `playerlevel` and so on, but not the status.
YarvelPlayerStruct ReadPlayer(const XmlElement& player);
PLAYER_STATUS ReadPlayerStatus(const XmlElement& player);
// Reads all fields except the rank, the picture and the trophy.
YarvelLeaderInfoStruct ReadLeader(const XmlElement& leader);

std::vector<YarvelOption> ReadOptions(const XmlElement& question, std::string_view name);
YarvelQuestion ReadQuestion(const XmlElement& question);
YarvelBiddingCategory ReadBiddingCategory(const XmlElement& offer);
std::vector<PowerUPStruct> ReadPowerUpOffers(const XmlElement& parent);

// Does not read the table's ID, because each message uses a different name for it. Does not read `popupMessage` and
// `entryKey`, because only the push of GameChallengeListenerTask contains them.
GameChallengeStruct ReadInvitation(const XmlElement& invitation);
// Reads all fields except `lock`, `profile_url` and the progress.
AchievementsInfoStruct ReadAchievement(const XmlElement& achievement);
std::map<int, std::int64_t> ReadLoyaltyBonus(const XmlElement& message);  // amount for each day
std::vector<PopUpButton> ReadButtons(const XmlElement& parent, std::string_view name);
// Reads only the remaining time and the list `button2`.
AccountDeletionRequest ReadAccountDeletion(const XmlElement& query);

}  // namespace buzz
