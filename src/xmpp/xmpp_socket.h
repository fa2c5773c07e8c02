#pragma once

#include <memory>

#include "talk/byte_buffer.h"
#include "talk/sigslot.h"
#include "xmpp/async_socket.h"
#include "xmpp/ssl_adapter.h"
#include "xmpp/xmpp_client_settings.h"

// The connection to the game server, plain or with TLS from its first byte. Bytes may be written at any time; they
// leave as soon as the connection, and TLS when it was asked for, stands.
class XmppSocket final : public buzz::AsyncSocket, public sigslot::has_slots<> {
public:
    // Made on the XMPP thread. The settings are looked at as long as the socket lives; a look-up of the server's name
    // is noted in them.
    explicit XmppSocket(buzz::XmppClientSettings& settings);

    State state() const override { return state_; }
    int error() const override { return 0; }
    int GetError() const override { return 0; }
    bool Connect(const talk_base::SocketAddress& address) override;
    bool Read(char* buffer, std::size_t length, std::size_t* bytes_read) override;
    bool Write(const char* bytes, std::size_t length) override;
    // Sends what is left and reads on until the other side closes as well: else the system may reset the connection,
    // and what was written last is lost. It waits for a second at most, and no longer once somebody waits for the
    // thread.
    bool Close() override;
    bool StartTls(const std::string& domain) override;

    // The other side, or TLS, has ended the connection. The client does not listen: the session does.
    sigslot::signal<int> SignalCloseEvent;

private:
    void OnConnectEvent(talk_base::AsyncSocket*);
    void OnReadEvent(talk_base::AsyncSocket*) { SignalRead(); }
    void OnWriteEvent(talk_base::AsyncSocket*) { Flush(); }
    void OnCloseEvent(talk_base::AsyncSocket*, int error) { SignalCloseEvent(error); }
    void Flush();

    buzz::XmppClientSettings& settings_;
    std::unique_ptr<talk_base::SSLAdapter> connection_;
    talk_base::ByteBuffer unsent_;
    State state_ = STATE_CLOSED;
};
