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

// Runs the client and all tasks below it on the XMPP thread. One pump serves one login. It may be made on another
// thread before that one starts; everything else, its end too, is the XMPP thread's.
class XmppPump final : public talk_base::MessageHandler, public talk_base::TaskRunner, public sigslot::has_slots<> {
public:
    explicit XmppPump(XmppPumpNotify* notify = nullptr);

    // Valid until it has closed and the tasks have run again.
    buzz::XmppClient* client() const { return client_; }

    // The settings must outlive the login.
    void DoLogin(const buzz::XmppClientSettings& settings, std::unique_ptr<buzz::AsyncSocket> socket);
    void DoDisconnect();  // returns when the server has heard everything, or after a second
    buzz::XmppResult SendStanza(const buzz::XmlElement& stanza);
    void OnStateChange(buzz::XmppEngine::State state);

    void WakeTasks() override;
    std::uint64_t CurrentTime() override;
    void OnMessage(talk_base::Message* message) override;

private:
    buzz::XmppClient* const client_;
    buzz::XmppEngine::State state_ = buzz::XmppEngine::STATE_NONE;
    XmppPumpNotify* const notify_;
};
