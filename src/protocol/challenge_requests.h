#pragma once

#include <string>
#include <vector>

#include "protocol/challenges.h"
#include "protocol/xmpp_notifier_task.h"

namespace game_tasks {

// Invites friends to a table.
class GameChallengeTask : public buzz::XmppNotifierTask<FriendChallengeStruct> {
public:
    GameChallengeTask() : XmppNotifierTask("yarvel:iq:invitefriend") {}
    void SendGameChallenge(const buzz::Jid& table, const std::vector<std::string>& friends);

private:
    FriendChallengeStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
