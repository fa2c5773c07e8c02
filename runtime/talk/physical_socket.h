#pragma once

#include <cstdint>

#include "talk/async_socket.h"

namespace talk_base {

class PhysicalSocketServer;

// A TCP socket of the operating system. Its PhysicalSocketServer polls for the events of WantedEvents and passes the
// result to OnReadable and OnWritable.
class PhysicalSocket : public AsyncSocket {
public:
    PhysicalSocket(PhysicalSocketServer* server, int family) : socket_server_(server), family_(family) {}
    ~PhysicalSocket() override { Close(); }

    SocketAddress GetLocalAddress() const override;
    SocketAddress GetRemoteAddress() const override;
    int Bind(const SocketAddress& address) override;
    int Connect(const SocketAddress& address) override;
    int Send(const void* data, std::size_t length) override;
    int SendTo(const void* data, std::size_t length, const SocketAddress& address) override;
    int Recv(void* buffer, std::size_t length) override;
    int RecvFrom(void* buffer, std::size_t length, SocketAddress* from) override;
    int Listen(int backlog) override;
    std::unique_ptr<AsyncSocket> Accept(SocketAddress* from) override;
    int ShutdownWrite() override;
    int Close() override;
    int GetError() const override { return last_error_; }
    void SetError(int error) override { last_error_ = error; }
    State GetState() const override { return state_; }
    int EstimateMTU(int* mtu) override;
    int GetOption(int level, int name, int* value) override;
    int SetOption(int level, int name, int value) override;

    int descriptor() const { return descriptor_; }
    short WantedEvents() const;
    // Each of these functions raises at most one event, as its last step, because a handler may delete the socket.
    void OnReadable(short poll_events);
    void OnWritable(short poll_events);

private:
    int SetErrorAndFail(int error);
    bool EnsureOpen();
    void CloseWithError(int error);

    PhysicalSocketServer* const socket_server_;
    const int family_;
    int descriptor_ = -1;
    std::uint64_t registration_id_ = 0;  // 0 while the server does not poll this socket
    State state_ = State::Closed;
    bool is_listening_ = false;
    bool wants_read_event_ = false;   // false from SignalReadEvent until Recv or Accept is called
    bool wants_write_event_ = false;  // true after connecting, and after a Send that did not accept all data
    int last_error_ = 0;
    int connection_error_ = 0;  // an error that Send or Recv has found before poll() reported it
};

}  // namespace talk_base
