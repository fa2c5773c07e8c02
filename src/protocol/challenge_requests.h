#pragma once

#include <string>
#include <vector>

#include "protocol/challenges.h"
#include "protocol/xmpp_notifier_task.h"

namespace game_tasks {

// Invites friends to a table.
class GameChallengeTask : public buzz::XmppOutcomeTask<FriendChallengeStruct> {
public:
    GameChallengeTask() : XmppOutcomeTask("yarvel:iq:invitefriend", "An error occured while sending game request.") {}
    void SendGameChallenge(const buzz::Jid& table, const std::vector<std::string>& friends);
};

}  // namespace game_tasks
