#pragma once

#include <string>
#include <variant>

#include "protocol/xmpp_notifier_task.h"

namespace buzz {

// Tells the server where to send notifications while the game is not running. The answer says no more than whether it
// has taken the token.
class SetPushTokenTask : public XmppNotifierTask<std::monostate> {
public:
    SetPushTokenTask() : XmppNotifierTask("jabber:iq:devicetoken") {}
    XmppResult SendSetPushToken(const std::string& token);  // "" for nowhere. RESULT_BAD_STATE once it has started

private:
    std::string NextId() override;
    std::monostate ExtractFromPacket(bool, const XmlElement&) override { return {}; }
};

}  // namespace buzz
