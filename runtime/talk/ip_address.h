#pragma once

#include <sys/socket.h>

#include <array>
#include <cstdint>
#include <string>

namespace talk_base {

// An IPv4 or IPv6 address. It is empty if the family is AF_UNSPEC.
struct IPAddress {
    int family = AF_UNSPEC;
    std::array<std::uint8_t, 16> bytes{};  // in network byte order; IPv4 uses the first four

    // Parses a numeric address. Returns an empty address if the text is not numeric.
    static IPAddress FromString(const std::string& text);
    std::string ToString() const;

    bool empty() const { return family == AF_UNSPEC; }
    bool operator==(const IPAddress&) const = default;
};

}  // namespace talk_base
