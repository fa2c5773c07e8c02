#pragma once

#include <memory>

#include "talk/async_socket.h"

namespace talk_base {

// Wraps another socket, which it owns. Forwards all calls to that socket, and raises the same events as that socket. A
// derived class overrides the functions whose behavior it changes.
class AsyncSocketAdapter : public AsyncSocket, public sigslot::has_slots<> {
public:
    explicit AsyncSocketAdapter(std::unique_ptr<AsyncSocket> socket);

    SocketAddress GetLocalAddress() const override { return socket_->GetLocalAddress(); }
    SocketAddress GetRemoteAddress() const override { return socket_->GetRemoteAddress(); }
    int Bind(const SocketAddress& address) override { return socket_->Bind(address); }
    int Connect(const SocketAddress& address) override { return socket_->Connect(address); }
    int Send(const void* data, std::size_t length) override { return socket_->Send(data, length); }
    int SendTo(const void* data, std::size_t length, const SocketAddress& address) override {
        return socket_->SendTo(data, length, address);
    }
    int Recv(void* buffer, std::size_t length) override { return socket_->Recv(buffer, length); }
    int RecvFrom(void* buffer, std::size_t length, SocketAddress* from) override {
        return socket_->RecvFrom(buffer, length, from);
    }
    int Listen(int backlog) override { return socket_->Listen(backlog); }
    std::unique_ptr<AsyncSocket> Accept(SocketAddress* from) override { return socket_->Accept(from); }
    int ShutdownWrite() override { return socket_->ShutdownWrite(); }
    int Close() override { return socket_->Close(); }
    int GetError() const override { return socket_->GetError(); }
    void SetError(int error) override { socket_->SetError(error); }
    State GetState() const override { return socket_->GetState(); }
    int EstimateMTU(int* mtu) override { return socket_->EstimateMTU(mtu); }
    int GetOption(int level, int name, int* value) override { return socket_->GetOption(level, name, value); }
    int SetOption(int level, int name, int value) override { return socket_->SetOption(level, name, value); }

protected:
    // Handle the events of the wrapped socket, which is passed as the argument. By default, they raise the same event
    // on this adapter.
    virtual void OnConnectEvent(AsyncSocket* socket);
    virtual void OnReadEvent(AsyncSocket* socket);
    virtual void OnWriteEvent(AsyncSocket* socket);
    virtual void OnCloseEvent(AsyncSocket* socket, int error);

    AsyncSocket* socket() const { return socket_.get(); }

private:
    std::unique_ptr<AsyncSocket> socket_;
};

}  // namespace talk_base
