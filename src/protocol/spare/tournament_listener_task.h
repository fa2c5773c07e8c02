#pragma once

#include "protocol/game/tournaments.h"
#include "protocol/xmpp_listener_task.h"

namespace game_tasks {

// Receives the push about a tournament event, with the URLs of its web page and pictures. The game does not use this
// class yet.
class TournamentListenerTask : public buzz::XmppListenerTask<EventInfoStruct> {
public:
    TournamentListenerTask() : XmppListenerTask("yarvel:iq:get:eventinfo") {}

private:
    EventInfoStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
