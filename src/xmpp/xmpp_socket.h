#pragma once

#include <memory>

#include "talk/byte_buffer.h"
#include "talk/sigslot.h"
#include "xmpp/async_socket.h"
#include "xmpp/ssl_adapter.h"
#include "xmpp/xmpp_client_settings.h"

// The connection to the game server, either without TLS or with TLS from the first byte. Data may be written at any
// time. It is sent as soon as the connection is open and, if requested, TLS has started.
class XmppSocket final : public buzz::AsyncSocket, public sigslot::has_slots<> {
public:
    // Call this on the XMPP thread. The settings must outlive the socket. The constructor resolves the server's host
    // name, if its address is not known yet, and stores the address in the settings.
    explicit XmppSocket(buzz::XmppClientSettings& settings);

    State state() const override { return state_; }
    int error() const override { return 0; }
    int GetError() const override { return 0; }
    bool Connect(const talk_base::SocketAddress& address) override;
    bool Read(char* buffer, std::size_t length, std::size_t* bytes_read) override;
    bool Write(const char* bytes, std::size_t length) override;
    // Sends the remaining data, and then reads until the other side closes the connection too. Otherwise the system
    // might reset the connection, and the last data would be lost. Waits at most one second.
    bool Close() override;
    bool StartTls(const std::string& domain) override;

    // Emitted when the connection could not be opened, was lost or was closed by the other side, or when the TLS
    // handshake has failed. A failure that Connect() or StartTls() has returned is not reported again. XmppClient
    // ignores this signal, so the code that starts the login must handle it.
    sigslot::signal<int> SignalCloseEvent;

private:
    void OnConnectEvent(talk_base::AsyncSocket*);
    void OnReadEvent(talk_base::AsyncSocket*) { SignalRead(); }
    void OnWriteEvent(talk_base::AsyncSocket*) { SendUnsentData(); }
    void OnCloseEvent(talk_base::AsyncSocket*, int error) { SignalCloseEvent(error); }
    void SendUnsentData();

    buzz::XmppClientSettings& settings_;
    std::unique_ptr<talk_base::SSLAdapter> connection_;
    talk_base::ByteBuffer unsent_data_;
    State state_ = STATE_CLOSED;
};
