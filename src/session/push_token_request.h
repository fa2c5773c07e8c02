#pragma once

#include <string>
#include <variant>

#include "protocol/xmpp_notifier_task.h"

namespace buzz {

// Sends the server the token that it needs to send push notifications to this device. The reply only tells whether the
// server has accepted the token.
class SetPushTokenTask : public XmppNotifierTask<std::monostate> {
public:
    SetPushTokenTask() : XmppNotifierTask("jabber:iq:devicetoken") {}
    // An empty token turns notifications off. Returns RESULT_BAD_STATE if the task has already started.
    XmppResult SendSetPushToken(const std::string& token);

private:
    std::string NextId() override;
    std::monostate ExtractFromPacket(bool, const XmlElement&) override { return {}; }
};

}  // namespace buzz
