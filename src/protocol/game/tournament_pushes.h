#pragma once

#include "protocol/game/tournaments.h"
#include "protocol/xmpp_listener_task.h"

// The push that confirms the payment for a tournament. The listener runs on the XMPP thread as long as the player is
// logged in, and passes the content of each push to the main thread.

namespace game_tasks {

class RegisteredTournamentListenerTask : public buzz::XmppListenerTask<PaidTournamentStruct> {
public:
    RegisteredTournamentListenerTask() : XmppListenerTask("yarvel:iq:paidregistration") {}

private:
    PaidTournamentStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
