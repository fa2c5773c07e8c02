#pragma once

#include <string>

#include "talk/status.h"
#include "xmpp/out_task.h"

namespace buzz {

// Sends one presence and ends. Choose what it says with one of the calls below, then start it. They answer
// RESULT_BAD_STATE once it is too late; of several calls the last one counts.
class PresenceOutTask : public OutTask {
public:
    explicit PresenceOutTask(talk_base::TaskParent* parent) : OutTask(parent) {}

    XmppResult Send(const Status& status);

public:  // Spare: nothing calls these.
    XmppResult SendDirected(const Jid& jid, const Status& status);
    XmppResult SendProbe(const Jid& jid);
    XmppResult SendHash(const std::string& avatar_hash, const Status& status);
    XmppResult SendSubscribe(const Jid& jid, bool subscribe);
    XmppResult SendSubscribed(const Jid& jid, bool subscribed);
    XmppResult SendJoinRoom(const Jid& room);
    XmppResult SendRejoinRoom(const Jid& room, const std::string& seconds);  // with the talk of that many seconds
    XmppResult SendLeaveRoom(const Jid& room);
};

}  // namespace buzz
