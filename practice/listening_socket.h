#pragma once

#include <cstdint>
#include <string>

// Functions for listening sockets. The sockets never block. bindSocket() and startListening() throw an exception on
// failure.
namespace practice {

// Binds a new socket to a port. Port 0 means any free port. The port is then reserved, but refuses connections until
// startListening() is called. Set `shares_port` if another socket of this process still uses the port, so that the port
// stays reserved while one socket replaces the other.
int bindSocket(const std::string& address, std::uint16_t port, bool shares_port = false);
void startListening(int socket);
std::uint16_t portOf(int socket);

}  // namespace practice
