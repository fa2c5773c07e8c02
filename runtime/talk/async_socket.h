#pragma once

#include <cstddef>
#include <memory>

#include "talk/sigslot.h"
#include "talk/socket_address.h"

namespace talk_base {

// A non-blocking socket. Use it only on the thread of its socket server. Handlers of its events may close it.
//
// Functions that return an `int` return -1 when they fail. GetError then returns an error number, such as EWOULDBLOCK
// or EINPROGRESS.
class AsyncSocket {
public:
    enum class State { Closed, Connecting, Connected };

    AsyncSocket() = default;
    virtual ~AsyncSocket() = default;
    AsyncSocket(const AsyncSocket&) = delete;
    AsyncSocket& operator=(const AsyncSocket&) = delete;

    virtual SocketAddress GetLocalAddress() const = 0;
    virtual SocketAddress GetRemoteAddress() const = 0;
    virtual int Bind(const SocketAddress& address) = 0;
    virtual int Connect(const SocketAddress& address) = 0;
    virtual int Send(const void* data, std::size_t length) = 0;
    virtual int SendTo(const void* data, std::size_t length, const SocketAddress& address) = 0;
    // May return 0 when the peer has closed its side of the connection. Use SignalCloseEvent to detect this.
    virtual int Recv(void* buffer, std::size_t length) = 0;
    virtual int RecvFrom(void* buffer, std::size_t length, SocketAddress* from) = 0;
    // On a listening socket, SignalReadEvent means that Accept can return a new connection.
    virtual int Listen(int backlog) = 0;
    virtual std::unique_ptr<AsyncSocket> Accept(SocketAddress* from) = 0;
    // Tells the peer that no more data will follow. Data from the peer can still be received.
    virtual int ShutdownWrite() = 0;
    // Raises no event. The socket can connect again afterwards.
    virtual int Close() = 0;
    virtual int GetError() const = 0;
    virtual void SetError(int error) = 0;
    virtual State GetState() const = 0;
    virtual int EstimateMTU(int* mtu) = 0;
    // `level` and `name` have the same meaning as for setsockopt.
    virtual int GetOption(int level, int name, int* value) = 0;
    virtual int SetOption(int level, int name, int value) = 0;

    // Raised when the connection is established.
    sigslot::signal<AsyncSocket*> SignalConnectEvent;
    // Raised when data can be received. It is raised again only after Recv or Accept has been called.
    sigslot::signal<AsyncSocket*> SignalReadEvent;
    // Raised once after connecting, and each time the socket can send again after a Send that did not accept all data.
    sigslot::signal<AsyncSocket*> SignalWriteEvent;
    // Raised when the connection has failed, or when the peer has closed it. The argument is 0 only if the peer has
    // closed the connection and all of its data was read.
    sigslot::signal<AsyncSocket*, int> SignalCloseEvent;
};

}  // namespace talk_base
