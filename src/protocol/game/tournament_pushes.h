#pragma once

#include "protocol/game/tournaments.h"
#include "protocol/xmpp_listener_task.h"

namespace game_tasks {

class RegisteredTournamentListenerTask : public buzz::XmppListenerTask<PaidTournamentStruct> {
public:
    RegisteredTournamentListenerTask() : XmppListenerTask("yarvel:iq:paidregistration") {}

private:
    PaidTournamentStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
