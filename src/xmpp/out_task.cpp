/*
 * Keeps one stanza until the task starts, then sends it; a missing stanza or a failed send ends in
 * STATE_ERROR.
 */
#include "xmpp/out_task.h"

#include <utility>

namespace buzz {

XmppResult OutTask::SetStanza(std::unique_ptr<XmlElement> stanza, int last_allowed_state) {
    if (GetState() > last_allowed_state) return RESULT_BAD_STATE;
    stanza_ = std::move(stanza);
    return RESULT_OK;
}

int OutTask::ProcessStart() { return stanza_ && SendStanza(*stanza_) == RESULT_OK ? STATE_DONE : STATE_ERROR; }

}  // namespace buzz
