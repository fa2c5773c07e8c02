#pragma once

#include <string>
#include <string_view>

#include "xmpp/xmpp_task.h"

namespace buzz {

// Pings the server. Emits a signal on the XMPP thread if there is no reply in time.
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
    const std::string ping_id_;
    bool is_answered_ = false;
};

// Pings the server until the login ends. The server must reply to the first ping, the third, and so on, within 30
// seconds. The replies to all other pings are ignored.
class PeriodicPingOutTask : public PingTask {
public:
    explicit PeriodicPingOutTask(talk_base::TaskParent* client) : PingTask(client, "ping", 30) {}

private:
    bool HandleStanza(const XmlElement& stanza) override;
    int ProcessStart() override;
    int ProcessResponse() override;
    int OnTimeout() override;

    bool is_reply_required_ = false;
};

}  // namespace buzz
