/*
 * Converts numeric IPv4 and IPv6 addresses between text and bytes with inet_pton and inet_ntop.
 */
#include "talk/ip_address.h"

#include <arpa/inet.h>

namespace talk_base {

IPAddress IPAddress::FromString(const std::string& text) {
    for (const int family : {AF_INET, AF_INET6}) {
        // Starts from zeroed bytes, because operator== also compares the twelve bytes that IPv4
        // does not use.
        IPAddress address;
        if (inet_pton(family, text.c_str(), address.bytes.data()) == 1) {
            address.family = family;
            return address;
        }
    }
    return {};
}

std::string IPAddress::ToString() const {
    char text[INET6_ADDRSTRLEN] = "";
    if (!empty()) inet_ntop(family, bytes.data(), text, sizeof(text));
    return text;
}

}  // namespace talk_base
