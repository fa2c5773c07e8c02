#pragma once

#include <sys/socket.h>

#include <array>
#include <cstdint>
#include <string>

namespace talk_base {

// An IPv4 or IPv6 address, or none.
struct IPAddress {
    int family = AF_UNSPEC;
    std::array<std::uint8_t, 16> bytes{};  // in network order; IPv4 uses the first four

    // The address that a numeric text gives; none for any other text.
    static IPAddress FromString(const std::string& text);
    std::string ToString() const;

    bool empty() const { return family == AF_UNSPEC; }
    bool operator==(const IPAddress&) const = default;
};

}  // namespace talk_base
