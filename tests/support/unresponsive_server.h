#pragma once

#include <memory>

#include "talk/physical_socket_server.h"
#include "talk/socket_address.h"

// A server that does not respond: its queue of connections is full, so further clients get no reply.
class UnresponsiveServer {
public:
    explicit UnresponsiveServer(const talk_base::SocketAddress& address = {"127.0.0.1", 0}) {
        listener_->Bind(address);
        listener_->Listen(0);
        client_->Connect(listener_->GetLocalAddress());
    }
    std::uint16_t port() const { return listener_->GetLocalAddress().port(); }

private:
    talk_base::PhysicalSocketServer sockets_;
    const std::unique_ptr<talk_base::AsyncSocket> listener_ = sockets_.CreateAsyncSocket(AF_INET);
    const std::unique_ptr<talk_base::AsyncSocket> client_ = sockets_.CreateAsyncSocket(AF_INET);
};
