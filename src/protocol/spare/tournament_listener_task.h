#pragma once

#include "protocol/game/tournaments.h"
#include "protocol/xmpp_listener_task.h"

namespace game_tasks {

// Hears of an event, with its page and its pictures. No login starts it.
class TournamentListenerTask : public buzz::XmppListenerTask<EventInfoStruct> {
public:
    TournamentListenerTask() : XmppListenerTask("yarvel:iq:get:eventinfo") {}

private:
    EventInfoStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
