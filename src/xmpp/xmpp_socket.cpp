#include "xmpp/xmpp_socket.h"

#include <cerrno>
#include <utility>

#include "talk/clock.h"
#include "talk/physical_socket_server.h"
#include "talk/thread.h"

XmppSocket::XmppSocket(buzz::XmppClientSettings& settings) : settings_(settings) {
    talk_base::SocketAddress server = settings.server;
    if (server.ResolveIP(false, true)) settings.server = server;
    connection_ = talk_base::SSLAdapter::Create(
        talk_base::Thread::Current()->socket_server()->CreateAsyncSocket(settings.server.ip_address().family));
    connection_->SignalConnectEvent.connect(this, &XmppSocket::OnConnectEvent);
    connection_->SignalReadEvent.connect(this, &XmppSocket::OnReadEvent);
    connection_->SignalWriteEvent.connect(this, &XmppSocket::OnWriteEvent);
    connection_->SignalCloseEvent.connect(this, &XmppSocket::OnCloseEvent);
}

bool XmppSocket::Connect(const talk_base::SocketAddress& address) {
    if (connection_->Connect(address) >= 0) return true;
    const int error = connection_->GetError();
    return error == EWOULDBLOCK || error == EINPROGRESS;
}

bool XmppSocket::Read(char* buffer, std::size_t length, std::size_t* bytes_read) {
    const int received = connection_->Recv(buffer, length);
    if (received <= 0) return false;
    *bytes_read = static_cast<std::size_t>(received);
    return true;
}

bool XmppSocket::Write(const char* bytes, std::size_t length) {
    unsent_data_.Append(bytes, length);
    SendUnsentData();
    return true;
}

bool XmppSocket::Close() {
    if (state_ != STATE_OPEN && state_ != STATE_TLS_OPEN) return false;
    constexpr std::uint64_t kMaxWaitMilliseconds = 1000;
    talk_base::Thread& thread = *talk_base::Thread::Current();
    const std::uint64_t end = talk_base::Time() + kMaxWaitMilliseconds;
    while (connection_->GetState() == talk_base::AsyncSocket::State::Connected && !thread.HasWaitingCaller()) {
        const std::uint64_t now = talk_base::Time();
        if (now >= end) break;
        if (unsent_data_.Length() == 0) connection_->ShutdownWrite();
        thread.socket_server()->WaitForEvents(end - now);
    }
    connection_->Close();
    state_ = STATE_CLOSED;
    SignalClosed();
    return true;
}

bool XmppSocket::StartTls(const std::string& domain) {
    if (!settings_.use_tls) return false;
    // Set the state before the call, because StartSSL() may call OnConnectEvent(), which reads the state.
    const State previous_state = std::exchange(state_, STATE_TLS_CONNECTING);
    if (connection_->StartSSL(domain, false) == 0) return true;
    state_ = previous_state;
    return false;
}

void XmppSocket::OnConnectEvent(talk_base::AsyncSocket*) {
    if (state_ == STATE_TLS_CONNECTING) {
        state_ = STATE_TLS_OPEN;
        SendUnsentData();
        SignalTlsConnected();
    } else {
        state_ = STATE_OPEN;
        SignalConnected();
    }
}

void XmppSocket::SendUnsentData() {
    while (unsent_data_.Length() > 0) {
        const int sent = connection_->Send(unsent_data_.Data(), unsent_data_.Length());
        if (sent < 1) return;
        unsent_data_.Consume(static_cast<std::size_t>(sent));
    }
}
