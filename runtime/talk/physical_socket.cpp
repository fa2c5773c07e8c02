/*
 * Implements non-blocking TCP on system calls. Bind, Connect and Listen open the descriptor when
 * it is first needed, and Connect, Listen and Accept register a socket with the server, which then
 * polls it and calls OnReadable and OnWritable. Read and write events are one-shot: raising one
 * clears its flag, and a later Recv, Accept or incomplete Send sets the flag again. A broken
 * connection is closed first and then reported through SignalCloseEvent.
 */
#include "talk/physical_socket.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <utility>

#include "talk/physical_socket_server.h"

namespace talk_base {

namespace {

struct SystemAddress {
    sockaddr_storage storage{};
    // Starts as the full capacity, which getsockname and getpeername read before they replace it
    // with the actual size.
    socklen_t length = sizeof(storage);

    sockaddr* get() { return reinterpret_cast<sockaddr*>(&storage); }
};

SystemAddress ToSystem(const SocketAddress& address) {
    SystemAddress system;
    const IPAddress& ip = address.ip_address();
    if (ip.family == AF_INET6) {
        sockaddr_in6 v6{};
        v6.sin6_family = AF_INET6;
        v6.sin6_port = htons(address.port());
        v6.sin6_scope_id = address.scope_id();
        std::memcpy(&v6.sin6_addr, ip.bytes.data(), sizeof(v6.sin6_addr));
        // The assignment in the last argument also sets the length that bind and connect receive,
        // which must match the family.
        std::memcpy(&system.storage, &v6, system.length = sizeof(v6));
    } else {
        sockaddr_in v4{};
        v4.sin_family = static_cast<sa_family_t>(ip.family);
        v4.sin_port = htons(address.port());
        std::memcpy(&v4.sin_addr, ip.bytes.data(), sizeof(v4.sin_addr));
        std::memcpy(&system.storage, &v4, system.length = sizeof(v4));
    }
    return system;
}

SocketAddress FromSystem(const SystemAddress& system) {
    SocketAddress address;
    IPAddress ip;
    ip.family = system.storage.ss_family;
    if (ip.family == AF_INET6) {
        sockaddr_in6 v6{};
        std::memcpy(&v6, &system.storage, sizeof(v6));
        std::memcpy(ip.bytes.data(), &v6.sin6_addr, sizeof(v6.sin6_addr));
        address.SetPort(ntohs(v6.sin6_port));
        address.SetScopeID(v6.sin6_scope_id);
    } else if (ip.family == AF_INET) {
        sockaddr_in v4{};
        std::memcpy(&v4, &system.storage, sizeof(v4));
        std::memcpy(ip.bytes.data(), &v4.sin_addr, sizeof(v4.sin_addr));
        address.SetPort(ntohs(v4.sin_port));
    }
    address.SetIP(ip);
    return address;
}

// EINTR counts too, so an interrupted call is retried later and does not end the connection.
bool WouldBlock(int error) { return error == EWOULDBLOCK || error == EAGAIN || error == EINTR; }

}  // namespace

SocketAddress PhysicalSocket::GetLocalAddress() const {
    SystemAddress address;
    return getsockname(descriptor_, address.get(), &address.length) == 0 ? FromSystem(address) : SocketAddress();
}

SocketAddress PhysicalSocket::GetRemoteAddress() const {
    SystemAddress address;
    return getpeername(descriptor_, address.get(), &address.length) == 0 ? FromSystem(address) : SocketAddress();
}

int PhysicalSocket::Bind(const SocketAddress& address) {
    if (!EnsureOpen()) return -1;
    SystemAddress system = ToSystem(address);
    return bind(descriptor_, system.get(), system.length) == 0 ? 0 : SetErrorAndFail(errno);
}

int PhysicalSocket::Connect(const SocketAddress& address) {
    // A registered socket is already connecting, connected or listening, so Close must come before
    // another Connect.
    if (registration_id_ != 0) return SetErrorAndFail(EALREADY);
    // For an address without a family, connect() would report success without opening a connection.
    if (address.ip_address().family != family_) return SetErrorAndFail(EAFNOSUPPORT);
    if (!EnsureOpen()) return -1;
    SystemAddress system = ToSystem(address);
    const int result = connect(descriptor_, system.get(), system.length);
    // Saved here because Close makes system calls that may change errno.
    const int error = errno;
    // After EINTR, the system continues to connect in the background, just as after EINPROGRESS.
    if (result != 0 && error != EINPROGRESS && error != EINTR) {
        Close();
        return SetErrorAndFail(error);
    }
    // Even an immediate success passes through Connecting, so SignalConnectEvent is raised later
    // by OnReadable and not inside this call.
    state_ = State::Connecting;
    registration_id_ = socket_server_->RegisterSocket(this);
    return result == 0 ? 0 : SetErrorAndFail(EINPROGRESS);
}

int PhysicalSocket::Send(const void* data, std::size_t length) {
    if (state_ != State::Connected) return SetErrorAndFail(state_ == State::Connecting ? EWOULDBLOCK : ENOTCONN);
    // Without MSG_NOSIGNAL, sending to a peer that has closed the connection would raise SIGPIPE,
    // which ends the process by default.
    const ssize_t sent = send(descriptor_, data, length, MSG_NOSIGNAL);
    if (sent < 0) {
        const int error = errno;
        if (WouldBlock(error)) {
            wants_write_event_ = true;
            return SetErrorAndFail(EWOULDBLOCK);
        }
        // The system reports a pending socket error only once, so it is kept for OnReadable, which
        // closes the socket and passes the error to SignalCloseEvent.
        connection_error_ = error;
        return SetErrorAndFail(error);
    }
    // If 1000 of 1500 bytes were accepted, the caller has to send the other 500 after the next
    // SignalWriteEvent.
    if (static_cast<std::size_t>(sent) < length) wants_write_event_ = true;
    return static_cast<int>(sent);
}

// The address is ignored because a TCP connection has only one peer.
int PhysicalSocket::SendTo(const void* data, std::size_t length, const SocketAddress&) { return Send(data, length); }

int PhysicalSocket::Recv(void* buffer, std::size_t length) {
    if (state_ != State::Connected) return SetErrorAndFail(state_ == State::Connecting ? EWOULDBLOCK : ENOTCONN);
    // Set on every attempt, so a handler may read only part of the data: after 100 of 300 bytes,
    // the next poll raises another event for the rest.
    wants_read_event_ = true;
    const ssize_t received = recv(descriptor_, buffer, length, 0);
    if (received < 0) {
        const int error = errno;
        if (WouldBlock(error)) return SetErrorAndFail(EWOULDBLOCK);
        connection_error_ = error;
        return SetErrorAndFail(error);
    }
    socket_server_->SignalDataReceived(static_cast<std::size_t>(received));
    return static_cast<int>(received);
}

int PhysicalSocket::RecvFrom(void* buffer, std::size_t length, SocketAddress* from) {
    if (from) *from = GetRemoteAddress();
    return Recv(buffer, length);
}

int PhysicalSocket::Listen(int backlog) {
    if (!EnsureOpen()) return -1;
    if (listen(descriptor_, backlog) != 0) return SetErrorAndFail(errno);
    // The state stays Closed while listening, so OnReadable relies on is_listening_ to recognize
    // this case.
    is_listening_ = wants_read_event_ = true;
    if (registration_id_ == 0) registration_id_ = socket_server_->RegisterSocket(this);
    return 0;
}

std::unique_ptr<AsyncSocket> PhysicalSocket::Accept(SocketAddress* from) {
    // Set even if accept4 fails, so that connections which arrive later still raise an event.
    wants_read_event_ = true;
    // On Linux, an accepted descriptor does not inherit non-blocking mode from the listening one,
    // so the flags are passed again.
    const int descriptor = accept4(descriptor_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (descriptor < 0) {
        SetErrorAndFail(errno);
        return nullptr;
    }
    auto accepted = std::make_unique<PhysicalSocket>(socket_server_, family_);
    accepted->descriptor_ = descriptor;
    accepted->state_ = State::Connected;
    // Data may already be waiting. No SignalConnectEvent follows, because the state is Connected
    // from the start.
    accepted->wants_read_event_ = true;
    accepted->registration_id_ = socket_server_->RegisterSocket(accepted.get());
    if (from) *from = accepted->GetRemoteAddress();
    return accepted;
}

int PhysicalSocket::ShutdownWrite() { return shutdown(descriptor_, SHUT_WR) == 0 ? 0 : SetErrorAndFail(errno); }

int PhysicalSocket::Close() {
    // Unregisters first, so that the server does not poll a closed descriptor whose number the
    // system may reuse. The exchanged values make a repeated Close, such as the one in the
    // destructor, do nothing here. The last error is kept for GetError.
    if (registration_id_ != 0) socket_server_->UnregisterSocket(std::exchange(registration_id_, 0));
    if (descriptor_ >= 0) close(std::exchange(descriptor_, -1));
    state_ = State::Closed;
    is_listening_ = wants_read_event_ = wants_write_event_ = false;
    connection_error_ = 0;
    return 0;
}

// The system knows the path MTU only while the socket is connected. Otherwise this returns -1 and
// leaves the output unchanged.
int PhysicalSocket::EstimateMTU(int* mtu) {
    return family_ == AF_INET6 ? GetOption(IPPROTO_IPV6, IPV6_MTU, mtu) : GetOption(IPPROTO_IP, IP_MTU, mtu);
}

int PhysicalSocket::GetOption(int level, int name, int* value) {
    socklen_t length = sizeof(*value);
    return getsockopt(descriptor_, level, name, value, &length) == 0 ? 0 : SetErrorAndFail(errno);
}

int PhysicalSocket::SetOption(int level, int name, int value) {
    return setsockopt(descriptor_, level, name, &value, sizeof(value)) == 0 ? 0 : SetErrorAndFail(errno);
}

short PhysicalSocket::WantedEvents() const {
    // poll() reports the end of a connection attempt, whether it succeeded or failed, as
    // writability.
    if (state_ == State::Connecting) return POLLOUT;
    // Even if the result is 0, poll() still reports POLLERR and POLLHUP.
    return static_cast<short>((wants_read_event_ ? POLLIN : 0) | (wants_write_event_ ? POLLOUT : 0));
}

void PhysicalSocket::OnReadable(short poll_events) {
    // Any event in this state means that the attempt has ended. SO_ERROR then holds its result,
    // which is 0 on success.
    if (state_ == State::Connecting) {
        int error = 0;
        GetOption(SOL_SOCKET, SO_ERROR, &error);
        if (error != 0) return CloseWithError(error);
        state_ = State::Connected;
        // The server passes the same events to OnWritable next, so POLLOUT also raises
        // SignalWriteEvent right after the connect event, unless a handler has closed the socket.
        wants_read_event_ = wants_write_event_ = true;
        return SignalConnectEvent(this);
    }
    if ((poll_events & POLLIN) && wants_read_event_) {
        char first;
        // Peeks at one byte to tell data, end of stream and errors apart without consuming
        // anything. A listening socket cannot be read, so its event counts as data.
        const ssize_t waiting = is_listening_ ? 1 : recv(descriptor_, &first, 1, MSG_PEEK);
        if (waiting < 0 && WouldBlock(errno)) return;
        if (waiting < 0) return CloseWithError(errno);
        // The peer has closed the connection. The reported error is 0 unless Send or Recv has
        // failed before.
        if (waiting == 0) return CloseWithError(connection_error_);
        // Cleared before the signal, because the handler may call Recv, which sets it again, or
        // delete the socket.
        wants_read_event_ = false;
        return SignalReadEvent(this);
    }
    // poll() keeps reporting a broken connection until the socket is closed, even if nobody reads from it. So close it
    // here.
    if (poll_events & (POLLERR | POLLHUP)) {
        // Prefers the saved error, because reading it from the system has already cleared it
        // there.
        int error = connection_error_;
        if (error == 0) GetOption(SOL_SOCKET, SO_ERROR, &error);
        CloseWithError(error != 0 ? error : ECONNRESET);
    }
}

void PhysicalSocket::OnWritable(short poll_events) {
    // The flag is cleared only if POLLOUT was reported, so a wanted event is not lost on other
    // events.
    if (!(poll_events & POLLOUT) || !std::exchange(wants_write_event_, false)) return;
    SignalWriteEvent(this);
}

int PhysicalSocket::SetErrorAndFail(int error) {
    last_error_ = error;
    return -1;
}

bool PhysicalSocket::EnsureOpen() {
    if (descriptor_ >= 0) return true;
    descriptor_ = ::socket(family_, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (descriptor_ < 0) {
        SetErrorAndFail(errno);
        return false;
    }
    // Without TCP_NODELAY, a small message is sent only after the peer has acknowledged the previous one, which may
    // take 40 ms.
    SetOption(IPPROTO_TCP, TCP_NODELAY, 1);
    return true;
}

void PhysicalSocket::CloseWithError(int error) {
    // The error was passed by value, so it survives the reset of connection_error_. The handler
    // finds a closed, unregistered socket and can connect it again at once.
    Close();
    last_error_ = error;
    SignalCloseEvent(this, error);
}

}  // namespace talk_base
