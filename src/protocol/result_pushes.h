/*
 * Declares the listener for round results, which gives its base class the XML namespace and turns
 * a push into a YarvelRoundResultStruct.
 */
#pragma once

#include "protocol/results.h"
#include "protocol/xmpp_listener_task.h"

namespace game_tasks {

class RoundResultListenerTask : public buzz::XmppListenerTask<YarvelRoundResultStruct> {
public:
    RoundResultListenerTask() : XmppListenerTask("yarvel:iq:broadcast:roundresult") {}

private:
    YarvelRoundResultStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
