#pragma once

#include <memory>

#include "xmpp/xmpp_task.h"

namespace buzz {

// Base class of tasks that send one stanza and then end. The public functions of a derived class build the stanza
// before the task runs.
class OutTask : public XmppTask {
protected:
    explicit OutTask(talk_base::TaskParent* parent) : XmppTask(parent, XmppEngine::HL_NONE) {}

    // Sets the stanza to send. Returns RESULT_BAD_STATE if the task has passed `last_allowed_state`.
    XmppResult SetStanza(std::unique_ptr<XmlElement> stanza, int last_allowed_state = STATE_INIT);

    int ProcessStart() override;

private:
    std::unique_ptr<XmlElement> stanza_;
};

}  // namespace buzz
