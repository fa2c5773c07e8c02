#pragma once

#include <cstdint>
#include <string>

// The sockets at which clients knock. They never block; what fails throws.
namespace practice {

// Bound, so that the port is ours, but not yet listening: it refuses connections. Port 0 is any free one. `besides` is
// for a port that another of our sockets still holds, so that it is never free for others in between.
int bindSocket(const std::string& address, std::uint16_t port, bool besides = false);
void startListening(int socket);
std::uint16_t portOf(int socket);

}  // namespace practice
