#pragma once

#include "protocol/account/admin_messages.h"
#include "protocol/xmpp_listener_task.h"

namespace game_tasks {

class YarvelAdminMessageListenerTask : public buzz::XmppListenerTask<YarvelAdminMessageInfo> {
public:
    YarvelAdminMessageListenerTask() : XmppListenerTask("quobi:game:adminmessage") {}

private:
    YarvelAdminMessageInfo ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
