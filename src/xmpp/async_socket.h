#pragma once

#include <cstddef>
#include <string>

#include "talk/sigslot.h"
#include "talk/socket_address.h"

namespace buzz {

// The connection that an XmppClient uses. Handlers of its signals may delete it.
class AsyncSocket {
public:
    enum State { STATE_CLOSED, STATE_CLOSING, STATE_CONNECTING, STATE_OPEN, STATE_TLS_CONNECTING, STATE_TLS_OPEN };

    virtual ~AsyncSocket() = default;

    virtual State state() const = 0;
    virtual int error() const = 0;
    virtual int GetError() const = 0;

    // Returns false if the attempt has already failed.
    virtual bool Connect(const talk_base::SocketAddress& address) = 0;
    virtual bool Read(char* buffer, std::size_t length, std::size_t* bytes_read) = 0;
    virtual bool Write(const char* bytes, std::size_t length) = 0;
    // Closes an open connection. Before that, waits for a limited time until the other side has received all data.
    virtual bool Close() = 0;
    // Starts TLS. If this function returns true, data that is written later is sent encrypted, or not at all if TLS
    // fails.
    virtual bool StartTls(const std::string& domain) = 0;

    sigslot::signal<> SignalConnected;
    sigslot::signal<> SignalTlsConnected;
    sigslot::signal<> SignalClosed;
    sigslot::signal<> SignalRead;
    sigslot::signal<> SignalError;  // unused so far
};

}  // namespace buzz
