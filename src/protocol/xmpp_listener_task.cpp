#include "protocol/xmpp_listener_task.h"

namespace buzz {

bool PushTask::HandleStanza(const XmlElement& stanza) {
    if (stanza.Name() != QN_IQ || !stanza.FirstNamed(query_name_)) return false;
    if (!task_session().IsFromGame(stanza, subject_)) return false;
    // Every push is answered, whatever its content is worth. The answers to all that came in one read leave together.
    if (stanza.Attr(QN_TYPE) == STR_SET) SendStanza(*MakeIqResult(stanza));
    Deliver(stanza);
    return true;
}

}  // namespace buzz
