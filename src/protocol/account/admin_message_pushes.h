#pragma once

#include "protocol/account/admin_messages.h"
#include "protocol/xmpp_listener_task.h"

// The push with news, bonuses and alerts. The listener runs on the XMPP thread as long as the player is logged in, and
// passes the content of each push to the main thread.

namespace game_tasks {

class YarvelAdminMessageListenerTask : public buzz::XmppListenerTask<YarvelAdminMessageInfo> {
public:
    YarvelAdminMessageListenerTask() : XmppListenerTask("quobi:game:adminmessage") {}

private:
    YarvelAdminMessageInfo ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
