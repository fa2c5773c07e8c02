#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "talk/ip_address.h"

namespace talk_base {

// One known address of a host.
struct DNSCache {
    std::string host;
    IPAddress address;

    bool operator==(const DNSCache&) const = default;
};

// Where to connect: a host name, the IP address that stands for it, and a port. A plain value.
//
// Its static half is the process's one cache of resolved names, usable from any thread. A host may have several
// entries; next() turns through them, so that each new connection tries another server.
class SocketAddress {
public:
    SocketAddress() = default;
    SocketAddress(const std::string& host, std::uint16_t port, bool use_cache = false);

    const std::string& hostname() const { return hostname_; }
    const IPAddress& ipaddr() const { return ip_; }
    std::uint16_t port() const { return port_; }
    std::uint32_t scope_id() const { return scope_id_; }
    // Whether the host name is itself a numeric address.
    bool IsLiteral() const { return literal_; }
    // The host name, or the numeric address when there is none. Without the port.
    std::string HostText() const { return hostname_.empty() ? ip_.ToString() : hostname_; }

    void SetIP(const IPAddress& ip) { ip_ = ip; }
    void SetIP(const std::string& host, bool use_cache = false);
    void SetPort(std::uint16_t port) { port_ = port; }
    void SetScopeID(std::uint32_t id) { scope_id_ = id; }

    // Gives the host name its address unless it has one; `force` asks anew. False, and 0.0.0.0, when there is none.
    // May block in the system's resolver.
    bool ResolveIP(bool force, bool use_cache);

    bool operator==(const SocketAddress&) const = default;

    // Whether `out` holds an address afterwards. Names are only looked up, in the cache and then by the resolver,
    // with `use_cache`.
    static bool StringToIP(const std::string& host, IPAddress* out, bool use_cache);

    static IPAddress FindCachedHost(const std::string& host);
    static bool FindCachedHost(const std::string& host, const IPAddress& address);
    static void AddCachedHost(const std::string& host, const IPAddress& address);
    // It has failed. Should its host be looked up anew, another address of it is used first.
    static void RemoveCachedHost(const DNSCache& entry);
    // It is good: next() gives it next.
    static void PreferCachedHost(const DNSCache& entry);
    // The entry of the host to use now; the following call gives the one after it.
    static std::optional<DNSCache> next(const std::string& host);
    static std::size_t CacheSize();
    static void clearCache();

    // Stands in for the system's resolver in tests; null brings it back.
    using Resolver = std::vector<IPAddress> (*)(const std::string& host);
    static void SetResolver(Resolver resolver);

private:
    std::string hostname_;
    IPAddress ip_;
    std::uint16_t port_ = 0;
    std::uint32_t scope_id_ = 0;
    bool literal_ = false;

public:  // Spare: nothing calls these.
    static std::size_t getRandomIndex();
};

}  // namespace talk_base
