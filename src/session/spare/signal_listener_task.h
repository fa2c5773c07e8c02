#pragma once

#include "protocol/xmpp_listener_task.h"

namespace buzz {

// Base class of listeners that report each push with a signal, on the XMPP thread.
class SignalListenerTask : public PushTask {
public:
    // Acknowledges the push. Listeners need not call this function, because PushTask already acknowledges pushes.
    void SendResponseToServer(const XmlElement& push) { SendStanza(*MakeIqResult(push)); }

protected:
    using PushTask::PushTask;
};

}  // namespace buzz
