#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <string>

namespace quobi {

// Caches downloaded bodies in memory until they expire. If the cache is full, the least recently used bodies are
// removed. Must be used on one thread only.
class RecentBodies {
public:
    using Body = std::shared_ptr<const std::string>;

    explicit RecentBodies(std::size_t budget) : budget_(budget) {}

    Body find(const std::string& key, std::uint64_t now);  // null if the body is missing or has expired
    // Does nothing if the key is already cached, or if the body is larger than the whole cache.
    void add(const std::string& key, Body body, std::uint64_t expiry);
    void remove(const std::string& key);

private:
    struct Entry {
        Body body;
        std::uint64_t expiry;
        std::uint64_t lastUse;
    };

    const std::size_t budget_;
    std::size_t size_ = 0;
    std::uint64_t uses_ = 0;
    std::map<std::string, Entry> entries_;
};

}  // namespace quobi
