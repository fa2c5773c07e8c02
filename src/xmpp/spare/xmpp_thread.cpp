#include "xmpp/spare/xmpp_thread.h"

#include "xmpp/spare/xmpp_auth.h"
#include "xmpp/xmpp_socket.h"

void XmppThread::Login(const buzz::XmppClientSettings& settings) {
    Post(this, MSG_LOGIN, std::make_unique<LoginData>(settings));
}

void XmppThread::OnMessage(talk_base::Message* message) {
    if (message->id == MSG_LOGIN) {
        settings_ = message->Value<buzz::XmppClientSettings>();
        pump_->DoLogin(settings_, std::make_unique<XmppSocket>(settings_), std::make_unique<XmppAuth>(settings_));
    } else if (message->id == MSG_DISCONNECT) {
        pump_->DoDisconnect();
    }
}
