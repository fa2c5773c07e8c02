#include "session/ping_tasks.h"

#include "xmpp/constants.h"

namespace buzz {

PingTask::PingTask(talk_base::TaskParent* client, std::string_view id, int timeout_seconds)
    : XmppTask(client, XmppEngine::HL_FIRST), id_(id) {
    set_timeout_seconds(timeout_seconds);
}

// Accepts an error reply too, because it also shows that the server is reachable.
bool PingTask::HandleStanza(const XmlElement& stanza) {
    if (!MatchResponseIq(stanza, JID_EMPTY, id_)) return false;
    answered_ = true;
    Wake();
    return true;
}

int PingTask::ProcessStart() {
    answered_ = false;
    const auto ping = MakeIq(STR_GET, JID_EMPTY, id_);
    ping->AddElement(QName("google:relay", "query"));
    return SendStanza(*ping) == RESULT_OK ? STATE_RESPONSE : STATE_ERROR;
}

int PingTask::ProcessResponse() { return answered_ ? STATE_DONE : STATE_BLOCKED; }

int PingTask::OnTimeout() {
    SignalPingFailed();
    return STATE_DONE;
}

bool PeriodicPingOutTask::HandleStanza(const XmlElement& stanza) {
    return awaits_answer_ && PingTask::HandleStanza(stanza);
}

int PeriodicPingOutTask::ProcessStart() {
    awaits_answer_ = !awaits_answer_;
    return PingTask::ProcessStart();
}

int PeriodicPingOutTask::ProcessResponse() {
    return PingTask::ProcessResponse() == STATE_DONE ? STATE_START : STATE_BLOCKED;
}

int PeriodicPingOutTask::OnTimeout() { return awaits_answer_ ? PingTask::OnTimeout() : STATE_START; }

}  // namespace buzz
