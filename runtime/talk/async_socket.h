#pragma once

#include <cstddef>
#include <memory>

#include "talk/sigslot.h"
#include "talk/socket_address.h"

namespace talk_base {

// A connection that never blocks. Used on the thread of its socket server only. It may be closed or deleted inside
// any of its own events.
//
// Calls that fail return -1 and leave the system's error number in GetError: EWOULDBLOCK, EINPROGRESS and so on.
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
    // 0 at the peer's end of the stream.
    virtual int Recv(void* buffer, std::size_t length) = 0;
    virtual int RecvFrom(void* buffer, std::size_t length, SocketAddress* from) = 0;
    // A listening socket's read event says that Accept will give a connection.
    virtual int Listen(int backlog) = 0;
    virtual std::unique_ptr<AsyncSocket> Accept(SocketAddress* from) = 0;
    // Tells the peer that nothing more will come. Its own data can still be read.
    virtual int CloseWriting() = 0;
    // Raises no event. The socket may connect again.
    virtual int Close() = 0;
    virtual int GetError() const = 0;
    virtual void SetError(int error) = 0;
    virtual State GetState() const = 0;
    virtual int EstimateMTU(int* mtu) = 0;
    // Level and name as for setsockopt.
    virtual int GetOption(int level, int name, int* value) = 0;
    virtual int SetOption(int level, int name, int value) = 0;

    // Once, when the connection stands.
    sigslot::signal<AsyncSocket*> SignalConnectEvent;
    // Data waits. Not again until Recv has been called.
    sigslot::signal<AsyncSocket*> SignalReadEvent;
    // Once after connecting, and each time there is room again after a Send that could not take all.
    sigslot::signal<AsyncSocket*> SignalWriteEvent;
    // Once, and the last event: an error number, or 0 when the peer ended and all its data was read.
    sigslot::signal<AsyncSocket*, int> SignalCloseEvent;
};

}  // namespace talk_base
