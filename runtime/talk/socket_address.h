#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "talk/ip_address.h"

namespace talk_base {

// An entry of the DNS cache: one address of a host.
struct DNSCache {
    std::string host;
    IPAddress address;

    bool operator==(const DNSCache&) const = default;
};

// A network address: a host name, its IP address and a port.
//
// The process has one DNS cache. A host may have several entries in it, which next() returns in turn. The static
// functions may be called from any thread.
class SocketAddress {
public:
    SocketAddress() = default;
    SocketAddress(const std::string& host, std::uint16_t port, bool use_cache = false);

    const std::string& hostname() const { return hostname_; }
    const IPAddress& ip_address() const { return ip_address_; }
    std::uint16_t port() const { return port_; }
    std::uint32_t scope_id() const { return scope_id_; }
    bool IsHostNumeric() const { return is_host_numeric_; }
    // Returns the host name, or the numeric address if there is no host name. The port is not included.
    std::string HostnameOrIp() const { return hostname_.empty() ? ip_address_.ToString() : hostname_; }

    void SetIP(const IPAddress& ip) { ip_address_ = ip; }
    void SetIP(const std::string& host, bool use_cache = false);
    void SetPort(std::uint16_t port) { port_ = port; }
    void SetScopeID(std::uint32_t id) { scope_id_ = id; }

    // Looks up the IP address of the host name, if there is one, with StringToIP. If the address is already set, it is
    // looked up again only with `force`. Returns false and sets the address to 0.0.0.0 if the look-up has failed. May
    // block while the system resolves the name.
    bool ResolveIP(bool force, bool use_cache);

    bool operator==(const SocketAddress&) const = default;

    // Converts a numeric address. With `use_cache`, it also looks up host names, first in the cache and then with the
    // resolver. Returns false if there is no address.
    static bool StringToIP(const std::string& host, IPAddress* out, bool use_cache);

    static IPAddress FindCachedHost(const std::string& host);
    static void AddCachedHost(const std::string& host, const IPAddress& address);
    // Removes an address to which the connection has failed. If the host is looked up again, another of its addresses
    // is used first.
    static void RemoveCachedHost(const DNSCache& entry);
    // Makes next() return this entry next, because its server works.
    static void UseCachedHostNext(const DNSCache& entry);
    // Returns the cached address for the next connection to the host. Each call returns the entry after the previous
    // one.
    static std::optional<DNSCache> next(const std::string& host);
    static std::size_t CacheSize();
    static void clearCache();

    // Replaces the system's resolver in tests. Null restores the system's resolver.
    using Resolver = std::vector<IPAddress> (*)(const std::string& host);
    static void SetResolver(Resolver resolver);

private:
    std::string hostname_;
    IPAddress ip_address_;
    std::uint16_t port_ = 0;
    std::uint32_t scope_id_ = 0;
    bool is_host_numeric_ = false;

public:  // The rest of this class is unused so far, but kept for later features.
    static std::size_t getRandomIndex();
    static bool FindCachedHost(const std::string& host, const IPAddress& address);
};

}  // namespace talk_base
