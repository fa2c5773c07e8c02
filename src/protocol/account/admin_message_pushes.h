#pragma once

#include "protocol/account/admin_messages.h"
#include "protocol/xmpp_listener_task.h"

// News, bonuses and the inbox's alerts. The listener lives on the XMPP thread for a whole login and hands each record
// to the main thread.

namespace game_tasks {

class YarvelAdminMessageListenerTask : public buzz::XmppListenerTask<YarvelAdminMessageInfo> {
public:
    YarvelAdminMessageListenerTask() : XmppListenerTask("quobi:game:adminmessage") {}

private:
    YarvelAdminMessageInfo ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
