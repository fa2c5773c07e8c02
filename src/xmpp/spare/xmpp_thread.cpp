/*
 * Moves login and disconnect requests onto this thread: Login() and Disconnect() only post
 * messages, and OnMessage() does the work.
 */
#include "xmpp/spare/xmpp_thread.h"

#include "xmpp/spare/pre_auth_login.h"
#include "xmpp/spare/xmpp_auth.h"
#include "xmpp/xmpp_socket.h"

void XmppThread::Login(const buzz::XmppClientSettings& settings) {
    Post(this, MSG_LOGIN, std::make_unique<LoginData>(settings));
}

void XmppThread::OnMessage(talk_base::Message* message) {
    if (message->id == MSG_LOGIN) {
        // Must come first: the socket and the authenticator are built from the member, and
        // XmppAuth keeps a reference to it.
        settings_ = message->Value<buzz::XmppClientSettings>();
        auto* login = new buzz::PreAuthLogin(*pump_, settings_, std::make_unique<XmppSocket>(settings_),
                                             std::make_unique<XmppAuth>(settings_));
        login->Start();
    } else if (message->id == MSG_DISCONNECT) {
        pump_->DoDisconnect();
    }
}
