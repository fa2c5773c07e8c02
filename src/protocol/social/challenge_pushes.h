#pragma once

#include "protocol/social/challenges.h"
#include "protocol/xmpp_listener_task.h"

namespace game_tasks {

class GameChallengeListenerTask : public buzz::XmppListenerTask<GameChallengeStruct> {
public:
    GameChallengeListenerTask() : XmppListenerTask("yarvel:iq:invitation") {}

private:
    GameChallengeStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class InvitationReplyListenerTask : public buzz::XmppListenerTask<InvitationResponseStruct> {
public:
    InvitationReplyListenerTask() : XmppListenerTask("yarvel:iq:broadcast:invitationreply") {}

private:
    InvitationResponseStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
