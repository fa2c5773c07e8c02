#pragma once

#include <memory>

#include "talk/physical_socket_server.h"
#include "talk/socket_address.h"

// A server that does not respond: its queue of connections is full, so further clients get no reply.
class FullDoor {
public:
    explicit FullDoor(const talk_base::SocketAddress& address = {"127.0.0.1", 0}) {
        door_->Bind(address);
        door_->Listen(0);
        caller_->Connect(door_->GetLocalAddress());
    }
    std::uint16_t port() const { return door_->GetLocalAddress().port(); }

private:
    talk_base::PhysicalSocketServer sockets_;
    const std::unique_ptr<talk_base::AsyncSocket> door_ = sockets_.CreateAsyncSocket(AF_INET);
    const std::unique_ptr<talk_base::AsyncSocket> caller_ = sockets_.CreateAsyncSocket(AF_INET);
};
