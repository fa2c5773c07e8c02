#pragma once

#include <gio/gio.h>

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>

// How much the browser engine may send and receive for a page with all its files; beyond that its connections are cut.
// It does not count this itself, so they lead through proxies of our own, which only this machine can reach.
namespace engine {

class DownloadLimit {
public:
    explicit DownloadLimit(std::int64_t bytes);
    ~DownloadLimit();
    DownloadLimit(const DownloadLimit&) = delete;
    DownloadLimit& operator=(const DownloadLimit&) = delete;

    void countAnew() { *left_ = bytes_; }
    // The address of a proxy that leads straight to the servers.
    std::string proxy() const;
    // Of one that leads to another proxy, and speaks as that does.
    std::string proxyBefore(const std::string& other) const;

private:
    int listen(GObject* other) const;

    const std::int64_t bytes_;
    const std::shared_ptr<std::atomic<std::int64_t>> left_;  // the last connections outlive us
    GSocketService* const service_;
};

}  // namespace engine
