#pragma once

#include <string>
#include <vector>

#include "protocol/account/achievements.h"
#include "protocol/store/rewards.h"
#include "protocol/xmpp_notifier_task.h"

// Requests about achievements, rewards for videos, and asking friends for energy. Each task runs on the XMPP thread
// until the reply arrives, and passes the content of the reply to the main thread.

namespace game_tasks {

// Requests the reward for watching a video.
class GetRewardForVideoNotifierTask : public buzz::XmppNotifierTask<RewardForVideoStruct> {
public:
    GetRewardForVideoNotifierTask() : XmppNotifierTask("yarvel:iq:get:rewardForVideo") {}
    // `version` is the version of the application.
    void sendRewardAmount(const buzz::Jid& game_server, const std::string& player_id, const std::string& amount,
                          const std::string& version) {
        MakeQuery(buzz::STR_SET, game_server, {{"playerid", player_id}, {"amount", amount}, {"version", version}});
    }

private:
    RewardForVideoStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Reports which friends the player asks for energy.
class ShareViaRewardTask : public buzz::XmppOutcomeTask<ShareViaRewardStruct> {
public:
    ShareViaRewardTask()
        : XmppOutcomeTask("yarvel:iq:get:shareviachips", "An error occurred while sending invite request.") {}
    // `image` is the URL of the player's own picture.
    void sendInviteeList(const buzz::Jid& game_server, const std::vector<EnergyRewardStruct>& friends,
                         const std::string& image);
};

// Requests the reward for an achievement.
class ClaimAchievementTask : public buzz::XmppOutcomeTask<ClaimAchievementStruct> {
public:
    ClaimAchievementTask() : XmppOutcomeTask("yarvel:iq:claimachievement") {}
    void ClaimAchievement(const buzz::Jid& game_server, const std::string& achievement_id) {
        MakeQuery(buzz::STR_SET, game_server, {{"achievementid", achievement_id}});
    }
};

class GetAllAchievementsTask : public buzz::XmppNotifierTask<AchievementsStruct> {
public:
    GetAllAchievementsTask() : XmppNotifierTask("yarvel:iq:achievement") {}
    void GetAchievementsList(const buzz::Jid& game_server) { MakeQuery(buzz::STR_GET, game_server); }

private:
    AchievementsStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
