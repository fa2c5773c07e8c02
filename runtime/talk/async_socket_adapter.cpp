/*
 * Subscribes to the four events of the wrapped socket and raises them again with the adapter as
 * the sender, so listeners never see the inner socket.
 */
#include "talk/async_socket_adapter.h"

#include <utility>

namespace talk_base {

AsyncSocketAdapter::AsyncSocketAdapter(std::unique_ptr<AsyncSocket> socket) : socket_(std::move(socket)) {
    // These handlers are virtual, so an override in a derived class receives the event instead.
    // The socket must not be null.
    socket_->SignalConnectEvent.connect(this, &AsyncSocketAdapter::OnConnectEvent);
    socket_->SignalReadEvent.connect(this, &AsyncSocketAdapter::OnReadEvent);
    socket_->SignalWriteEvent.connect(this, &AsyncSocketAdapter::OnWriteEvent);
    socket_->SignalCloseEvent.connect(this, &AsyncSocketAdapter::OnCloseEvent);
}

void AsyncSocketAdapter::OnConnectEvent(AsyncSocket*) { SignalConnectEvent(this); }
void AsyncSocketAdapter::OnReadEvent(AsyncSocket*) { SignalReadEvent(this); }
void AsyncSocketAdapter::OnWriteEvent(AsyncSocket*) { SignalWriteEvent(this); }
void AsyncSocketAdapter::OnCloseEvent(AsyncSocket*, int error) { SignalCloseEvent(this, error); }

}  // namespace talk_base
