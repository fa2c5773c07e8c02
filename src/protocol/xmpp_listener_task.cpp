#include "protocol/xmpp_listener_task.h"

namespace buzz {

bool PushTask::HandleStanza(const XmlElement& stanza) {
    if (stanza.Name() != QN_IQ || !stanza.FirstNamed(query_name_)) return false;
    if (!login_context().IsFromGame(stanza, subject_)) {
        LogIgnoredSender(stanza);
        return false;
    }
    // Confirms the push, even if its content is invalid.
    if (stanza.Attr(QN_TYPE) == STR_SET) SendStanza(*MakeIqResult(stanza));
    DeliverRecord(stanza);
    return true;
}

}  // namespace buzz
