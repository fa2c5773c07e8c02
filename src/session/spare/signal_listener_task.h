#pragma once

#include "protocol/xmpp_listener_task.h"

namespace buzz {

// Base of the listeners that tell their push by a signal, on the XMPP thread.
class SignalListenerTask : public PushTask {
public:
    // Once more; every push is acknowledged anyway.
    void SendResponseToServer(const XmlElement& push) { SendStanza(*MakeIqResult(push)); }

protected:
    using PushTask::PushTask;
};

}  // namespace buzz
