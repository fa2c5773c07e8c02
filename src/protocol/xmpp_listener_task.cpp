#include "protocol/xmpp_listener_task.h"

#include "protocol/task_session.h"

namespace buzz {

bool PushTask::HandleStanza(const XmlElement& stanza) {
    if (stanza.Name() != QN_IQ || !stanza.FirstNamed(query_name_) || task_session().IsFromPlayer(stanza)) return false;
    QueueStanza(XmlElement(stanza.Name(), stanza.Attrs()));  // an acknowledgement needs no more of it
    Deliver(stanza);
    return true;
}

int PushTask::ProcessStart() {
    const XmlElement* const push = NextStanza();
    if (!push) return STATE_BLOCKED;
    if (push->Attr(QN_TYPE) == STR_SET) SendStanza(*MakeIqResult(*push));
    return STATE_START;
}

}  // namespace buzz
