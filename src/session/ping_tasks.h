#pragma once

#include <string>
#include <string_view>

#include "xmpp/xmpp_task.h"

namespace buzz {

// Asks the server for a sign of life, and tells when there is none. The session starts a task of its own for it at each
// login and closes the login when the signal comes, which is on the XMPP thread, out of the client's PollTasks.
class PingTask : public XmppTask {
public:
    sigslot::signal<> SignalPingFailed;

protected:
    PingTask(talk_base::TaskParent* client, std::string_view id, int timeout_seconds);

    bool HandleStanza(const XmlElement& stanza) override;
    int ProcessStart() override;
    int ProcessResponse() override;
    int OnTimeout() override;

private:
    const std::string id_;
    bool answered_ = false;
};

// Pings as long as the login lives. Every answer is followed at once by a ping whose answer nobody awaits, and 30 s
// later by the next real one.
class PeriodicPingOutTask : public PingTask {
public:
    explicit PeriodicPingOutTask(talk_base::TaskParent* client) : PingTask(client, "ping", 30) {}

private:
    bool HandleStanza(const XmlElement& stanza) override;
    int ProcessStart() override;
    int ProcessResponse() override;
    int OnTimeout() override;

    bool awaits_answer_ = false;
};

}  // namespace buzz
