#pragma once

#include "talk/physical_socket_server.h"
#include "talk/thread.h"
#include "xmpp/xmpp_pump.h"

// A thread that runs one login, for a program that needs only a connection and no session.
class XmppThread final : public talk_base::Thread, public talk_base::MessageHandler, public XmppPumpNotify {
public:
    XmppThread() : pump_(std::make_unique<XmppPump>(this)) {}
    ~XmppThread() override { Stop(); }

    void Login(const buzz::XmppClientSettings& settings);
    void Disconnect() { Post(this, MSG_DISCONNECT); }

    void OnStateChange(buzz::XmppEngine::State) override {}
    void OnMessage(talk_base::Message* message) override;

private:
    using LoginData = talk_base::TypedMessageData<buzz::XmppClientSettings>;
    enum { MSG_LOGIN = 1, MSG_DISCONNECT };

    buzz::XmppClientSettings settings_;  // The login uses these settings until it ends.
    std::unique_ptr<XmppPump> pump_;
};
