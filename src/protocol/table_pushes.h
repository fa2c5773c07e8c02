/*
 * Declares the listener for "yarvel:iq:updateseat" pushes, whose content it extracts as a
 * SeatUpdate record.
 */
#pragma once

#include "protocol/tables.h"
#include "protocol/xmpp_listener_task.h"

namespace game_tasks {

class SeatUpdateListenerTask : public buzz::XmppListenerTask<SeatUpdate> {
public:
    SeatUpdateListenerTask() : XmppListenerTask("yarvel:iq:updateseat") {}

private:
    SeatUpdate ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
