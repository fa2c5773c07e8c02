#include "practice/listening_socket.h"

#include <netdb.h>
#include <netinet/in.h>
#include <sys/socket.h>

#include <cerrno>
#include <memory>
#include <stdexcept>
#include <system_error>

namespace practice {
namespace {

[[noreturn]] void fail(const std::string& message) { throw std::system_error(errno, std::generic_category(), message); }

}  // namespace

int bindSocket(const std::string& address, std::uint16_t port, bool shares_port) {
    addrinfo* found = nullptr;
    addrinfo numeric{};
    numeric.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV;
    numeric.ai_socktype = SOCK_STREAM;
    if (getaddrinfo(address.c_str(), std::to_string(port).c_str(), &numeric, &found) != 0) {
        throw std::runtime_error("not a numeric address: " + address);
    }
    const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> owner(found, freeaddrinfo);
    const int descriptor = socket(found->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const int yes = 1;
    // Before bind(), sets SO_REUSEPORT only on request. Otherwise the system could choose a port that another server
    // has already bound.
    if (shares_port) setsockopt(descriptor, SOL_SOCKET, SO_REUSEPORT, &yes, sizeof yes);
    if (port != 0 && !shares_port) setsockopt(descriptor, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    if (bind(descriptor, found->ai_addr, found->ai_addrlen) != 0)
        fail("cannot bind " + address + " " + std::to_string(port));
    // These options do not affect this socket, because it is already bound. They allow a later socket to bind the same
    // port while this socket is open, or while its last connections are closing.
    setsockopt(descriptor, SOL_SOCKET, SO_REUSEPORT, &yes, sizeof yes);
    setsockopt(descriptor, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    return descriptor;
}

std::uint16_t portOf(int socket) {
    sockaddr_in6 address{};
    socklen_t length = sizeof address;
    getsockname(socket, reinterpret_cast<sockaddr*>(&address), &length);
    return ntohs(address.sin6_port);  // The port is at the same position in sockaddr_in, so this also works for IPv4.
}

void startListening(int socket) {
    if (listen(socket, SOMAXCONN) != 0) fail("cannot listen");
}

}  // namespace practice
