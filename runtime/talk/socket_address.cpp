#include "talk/socket_address.h"

#include <netdb.h>
#include <netinet/in.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <future>
#include <mutex>
#include <random>
#include <thread>
#include <utility>

#include "talk/thread.h"

namespace talk_base {

namespace {

std::mutex cache_mutex;  // A thread does not hold it while it resolves a host name.
// Never destroyed, so that every thread can use it until the process ends.
std::vector<DNSCache>& cache = *new std::vector<DNSCache>;
IPAddress last_removed_address;

auto FindCacheEntry(const std::string& host) {
    return std::find_if(cache.begin(), cache.end(), [&](const DNSCache& entry) { return entry.host == host; });
}

void MoveLastRemovedToFront(std::vector<IPAddress>& addresses) {
    const std::lock_guard lock(cache_mutex);
    std::stable_partition(addresses.begin(), addresses.end(),
                          [](const IPAddress& address) { return address == last_removed_address; });
}

// Uses random numbers of the system, so that the order of the servers can differ between players.
std::size_t RandomIndex() { return cache.empty() ? 0 : std::random_device()() % cache.size(); }

std::vector<IPAddress> ResolveWithSystem(const std::string& host) {
    addrinfo wanted{};
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), nullptr, &wanted, &found) != 0) return {};

    std::vector<IPAddress> addresses;
    for (const addrinfo* each = found; each; each = each->ai_next) {
        sockaddr_in v4{};
        std::memcpy(&v4, each->ai_addr, sizeof(v4));
        IPAddress address{AF_INET, {}};
        std::memcpy(address.bytes.data(), &v4.sin_addr, sizeof(v4.sin_addr));
        addresses.push_back(address);
    }
    freeaddrinfo(found);
    return addresses;
}

std::atomic<SocketAddress::Resolver> resolver = ResolveWithSystem;

// The system's resolver may take half a minute and cannot be interrupted. So it runs on a separate thread. If another
// thread waits for the caller, for example because the player quits the game, that resolver thread is abandoned.
std::vector<IPAddress> Resolve(const std::string& host) {
    std::promise<std::vector<IPAddress>> promise;
    std::future<std::vector<IPAddress>> addresses = promise.get_future();
    std::thread([promise = std::move(promise), ask = resolver.load(), host]() mutable {
        promise.set_value(ask(host));
    }).detach();
    Thread* const caller = Thread::Current();
    while (addresses.wait_for(std::chrono::milliseconds(20)) != std::future_status::ready) {
        if (caller && caller->HasWaitingCaller()) return {};
    }
    return addresses.get();
}

}  // namespace

SocketAddress::SocketAddress(const std::string& host, std::uint16_t port, bool use_cache) : port_(port) {
    SetIP(host, use_cache);
}

void SocketAddress::SetIP(const std::string& host, bool use_cache) {
    hostname_ = host;
    is_host_numeric_ = !IPAddress::FromString(host).empty();
    StringToIP(host, &ip_address_, use_cache);
}

bool SocketAddress::ResolveIP(bool force, bool use_cache) {
    if (hostname_.empty()) return true;
    if (!force && !ip_address_.empty()) return true;
    if (StringToIP(hostname_, &ip_address_, use_cache)) return true;
    ip_address_ = IPAddress{AF_INET, {}};
    return false;
}

bool SocketAddress::StringToIP(const std::string& host, IPAddress* out, bool use_cache) {
    *out = IPAddress::FromString(host);
    if (!out->empty() || !use_cache) return !out->empty();

    *out = FindCachedHost(host);
    if (!out->empty()) return true;

    std::vector<IPAddress> addresses = Resolve(host);
    // The last address of the list is used next, so the address that has failed is moved to the front.
    MoveLastRemovedToFront(addresses);
    if (!addresses.empty()) std::fprintf(stderr, "String To IP resolve %s \n", host.c_str());
    for (const IPAddress& address : addresses) {
        *out = address;
        std::fprintf(stderr, "%s resolved to %s\n", host.c_str(), address.ToString().c_str());
        if (!address.empty()) AddCachedHost(host, address);
    }
    return !out->empty();
}

IPAddress SocketAddress::FindCachedHost(const std::string& host) {
    const std::lock_guard lock(cache_mutex);
    const auto entry = FindCacheEntry(host);
    return entry == cache.end() ? IPAddress() : entry->address;
}

void SocketAddress::AddCachedHost(const std::string& host, const IPAddress& address) {
    const std::lock_guard lock(cache_mutex);
    const DNSCache entry{host, address};
    if (std::find(cache.begin(), cache.end(), entry) != cache.end()) return;
    // The new entry is inserted at a random position, but never before the first one.
    const std::size_t index = RandomIndex();
    cache.insert(index == 0 ? cache.end() : cache.begin() + index, entry);
}

void SocketAddress::RemoveCachedHost(const DNSCache& entry) {
    const std::lock_guard lock(cache_mutex);
    last_removed_address = entry.address;
    const auto found = std::find(cache.begin(), cache.end(), entry);
    if (found != cache.end()) cache.erase(found);
}

void SocketAddress::UseCachedHostNext(const DNSCache& entry) {
    const std::lock_guard lock(cache_mutex);
    const auto found = std::find(cache.begin(), cache.end(), entry);
    if (found != cache.end()) std::rotate(cache.begin(), found, found + 1);
}

std::optional<DNSCache> SocketAddress::next(const std::string& host) {
    const std::lock_guard lock(cache_mutex);
    const auto entry = FindCacheEntry(host);
    if (entry == cache.end()) return std::nullopt;
    std::rotate(entry, entry + 1, cache.end());
    return cache.back();
}

std::size_t SocketAddress::CacheSize() {
    const std::lock_guard lock(cache_mutex);
    return cache.size();
}

void SocketAddress::clearCache() {
    const std::lock_guard lock(cache_mutex);
    cache.clear();
}

void SocketAddress::SetResolver(Resolver replacement) { resolver = replacement ? replacement : ResolveWithSystem; }

std::size_t SocketAddress::getRandomIndex() {
    const std::lock_guard lock(cache_mutex);
    return RandomIndex();
}

bool SocketAddress::FindCachedHost(const std::string& host, const IPAddress& address) {
    const std::lock_guard lock(cache_mutex);
    return std::find(cache.begin(), cache.end(), DNSCache{host, address}) != cache.end();
}

}  // namespace talk_base
