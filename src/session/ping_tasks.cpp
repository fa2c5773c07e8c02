/*
 * Sends a ping to the server and waits for the matching reply: the start state sends, the stanza
 * handler notes the answer and wakes the task, and the response state then ends it. The periodic
 * variant returns to the start state instead.
 */
#include "session/ping_tasks.h"

#include "xmpp/constants.h"

namespace buzz {

PingTask::PingTask(talk_base::TaskParent* client, std::string_view id, int timeout_seconds)
    : XmppTask(client, XmppEngine::HL_FIRST), ping_id_(id) {
    set_timeout_seconds(timeout_seconds);
}

// Accepts an error reply too, because it also shows that the server is reachable.
bool PingTask::HandleStanza(const XmlElement& stanza) {
    if (!MatchResponseIq(stanza, JID_EMPTY, ping_id_)) return false;
    is_answered_ = true;
    Wake();
    return true;
}

int PingTask::ProcessStart() {
    is_answered_ = false;
    const auto ping = MakeIq(STR_GET, JID_EMPTY, ping_id_);
    ping->AddElement(QName("google:relay", "query"));
    return SendStanza(*ping) == RESULT_OK ? STATE_RESPONSE : STATE_ERROR;
}

int PingTask::ProcessResponse() { return is_answered_ ? STATE_DONE : STATE_BLOCKED; }

int PingTask::OnTimeout() {
    SignalPingFailed();
    return STATE_DONE;
}

bool PeriodicPingOutTask::HandleStanza(const XmlElement& stanza) {
    return is_reply_required_ && PingTask::HandleStanza(stanza);
}

int PeriodicPingOutTask::ProcessStart() {
    is_reply_required_ = !is_reply_required_;
    return PingTask::ProcessStart();
}

int PeriodicPingOutTask::ProcessResponse() {
    return PingTask::ProcessResponse() == STATE_DONE ? STATE_START : STATE_BLOCKED;
}

// A ping that needs no reply stays blocked until the timeout, which spaces the pings: the answer
// to ping 1 triggers ping 2 at once, and ping 3 follows 30 seconds later.
int PeriodicPingOutTask::OnTimeout() { return is_reply_required_ ? PingTask::OnTimeout() : STATE_START; }

}  // namespace buzz
