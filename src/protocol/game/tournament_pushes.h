#pragma once

#include "protocol/game/tournaments.h"
#include "protocol/xmpp_listener_task.h"

// The confirmation of a paid tournament. The listener lives on the XMPP thread for a whole login and hands each record
// to the main thread.

namespace game_tasks {

class RegisteredTournamentListenerTask : public buzz::XmppListenerTask<PaidTournamentStruct> {
public:
    RegisteredTournamentListenerTask() : XmppListenerTask("yarvel:iq:paidregistration") {}

private:
    PaidTournamentStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
