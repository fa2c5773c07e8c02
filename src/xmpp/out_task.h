#pragma once

#include <memory>

#include "xmpp/xmpp_task.h"

namespace buzz {

// Base of the tasks that send one stanza and end: what they offer builds it, before the start.
class OutTask : public XmppTask {
protected:
    explicit OutTask(talk_base::TaskParent* parent) : XmppTask(parent, XmppEngine::HL_NONE) {}

    // RESULT_BAD_STATE once the task is further than that.
    XmppResult Keep(std::unique_ptr<XmlElement> stanza, int last_state = STATE_INIT);

    int ProcessStart() override;

private:
    std::unique_ptr<XmlElement> stanza_;
};

}  // namespace buzz
