#pragma once

#include <string>

#include "talk/status.h"
#include "xmpp/out_task.h"

namespace buzz {

// Sends one presence stanza and then ends. Call one of the functions below to choose the content, then start the task.
// If a function is called again, the new content replaces the old one. The functions return RESULT_BAD_STATE if it is
// too late to change the content.
class PresenceOutTask : public OutTask {
public:
    explicit PresenceOutTask(talk_base::TaskParent* parent) : OutTask(parent) {}

    XmppResult Send(const Status& status);

public:  // The rest of this class is unused so far, but kept for later features.
    XmppResult SendDirected(const Jid& jid, const Status& status);
    XmppResult SendProbe(const Jid& jid);
    XmppResult SendHash(const std::string& avatar_hash, const Status& status);
    XmppResult SendSubscribe(const Jid& jid, bool subscribe);
    XmppResult SendSubscribed(const Jid& jid, bool subscribed);
    XmppResult SendJoinRoom(const Jid& room);
    // Joins the room again, and requests the chat messages of the last `seconds`.
    XmppResult SendRejoinRoom(const Jid& room, const std::string& seconds);
    XmppResult SendLeaveRoom(const Jid& room);
};

}  // namespace buzz
