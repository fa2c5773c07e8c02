#pragma once

#include <cstdint>
#include <memory>

#include "talk/message.h"
#include "talk/sigslot.h"
#include "talk/task_runner.h"
#include "xmpp/xmpp_client.h"

class XmppPumpNotify {
public:
    virtual ~XmppPumpNotify() = default;
    virtual void OnStateChange(buzz::XmppEngine::State state) = 0;
};

// Runs the client and all its tasks on the XMPP thread. Each login has its own pump. The pump may be created on another
// thread before the XMPP thread starts. While that thread runs, the pump must be used and destroyed only there.
class XmppPump final : public talk_base::MessageHandler, public talk_base::TaskRunner, public sigslot::has_slots<> {
public:
    explicit XmppPump(XmppPumpNotify* listener = nullptr);

    // The pointer becomes invalid soon after the client has signalled STATE_CLOSED, because RunTasks() then deletes the
    // client.
    buzz::XmppClient* client() const { return client_; }

    void DoLogin(const buzz::XmppClientSettings& settings, std::unique_ptr<buzz::AsyncSocket> socket);
    void DoDisconnect();  // Waits until the server has received all data, but at most one second.
    void OnStateChange(buzz::XmppEngine::State state);

    void WakeTasks() override;
    std::uint64_t CurrentTime() override;
    void OnMessage(talk_base::Message* message) override;

private:
    buzz::XmppClient* const client_;
    buzz::XmppEngine::State state_ = buzz::XmppEngine::STATE_NONE;
    XmppPumpNotify* const listener_;

public:  // The rest of this class is unused so far, but kept for later features.
    buzz::XmppResult SendStanza(const buzz::XmlElement& stanza);
};
