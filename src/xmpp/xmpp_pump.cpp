#include "xmpp/xmpp_pump.h"

#include <utility>

#include "talk/clock.h"
#include "talk/thread.h"

XmppPump::XmppPump(XmppPumpNotify* listener) : client_(new buzz::XmppClient(this)), listener_(listener) {}

void XmppPump::DoLogin(const buzz::XmppClientSettings& settings, std::unique_ptr<buzz::AsyncSocket> socket) {
    OnStateChange(buzz::XmppEngine::STATE_START);
    if (AllTasksEnded()) return;
    client_->SignalClientState.connect(this, &XmppPump::OnStateChange);
    client_->Connect(settings, "", std::move(socket));
    client_->Start();
}

void XmppPump::DoDisconnect() {
    if (!AllTasksEnded()) client_->Disconnect();
    OnStateChange(buzz::XmppEngine::STATE_CLOSED);
}

void XmppPump::OnStateChange(buzz::XmppEngine::State state) {
    if (std::exchange(state_, state) != state && listener_) listener_->OnStateChange(state);
}

void XmppPump::WakeTasks() { talk_base::Thread::Current()->Post(this); }

std::uint64_t XmppPump::CurrentTime() { return talk_base::Time(); }

void XmppPump::OnMessage(talk_base::Message*) { RunTasks(); }

buzz::XmppResult XmppPump::SendStanza(const buzz::XmlElement& stanza) {
    return AllTasksEnded() ? buzz::RESULT_BAD_STATE : client_->SendStanza(stanza);
}
