#pragma once

#include <cstddef>
#include <string>

#include "talk/sigslot.h"
#include "talk/socket_address.h"

namespace buzz {

// The connection that an XmppClient talks through. It may be deleted inside its own signals.
class AsyncSocket {
public:
    enum State { STATE_CLOSED, STATE_CLOSING, STATE_CONNECTING, STATE_OPEN, STATE_TLS_CONNECTING, STATE_TLS_OPEN };

    virtual ~AsyncSocket() = default;

    virtual State state() const = 0;
    virtual int error() const = 0;
    virtual int GetError() const = 0;

    // False when the attempt has failed already.
    virtual bool Connect(const talk_base::SocketAddress& address) = 0;
    virtual bool Read(char* buffer, std::size_t length, std::size_t* bytes_read) = 0;
    virtual bool Write(const char* bytes, std::size_t length) = 0;
    // Returns when the other side has heard everything, or does not seem to.
    virtual bool Close() = 0;
    // What is written from now on is encrypted, or not sent at all.
    virtual bool StartTls(const std::string& domain) = 0;

    sigslot::signal<> SignalConnected;
    sigslot::signal<> SignalTlsConnected;
    sigslot::signal<> SignalClosed;
    sigslot::signal<> SignalRead;
    sigslot::signal<> SignalError;
};

}  // namespace buzz
