#pragma once

#include "protocol/social/challenges.h"
#include "protocol/xmpp_listener_task.h"

// Pushes with invitations, and with friends' replies to the player's own invitations. The listeners run on the XMPP
// thread as long as the player is logged in, and pass the content of each push to the main thread.

namespace game_tasks {

class GameChallengeListenerTask : public buzz::XmppListenerTask<GameChallengeStruct> {
public:
    GameChallengeListenerTask() : XmppListenerTask("yarvel:iq:invitation", buzz::MessageSubject::Game) {}

private:
    GameChallengeStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class InvitationReplyListenerTask : public buzz::XmppListenerTask<InvitationResponseStruct> {
public:
    InvitationReplyListenerTask()
        : XmppListenerTask("yarvel:iq:broadcast:invitationreply", buzz::MessageSubject::Game) {}

private:
    InvitationResponseStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
