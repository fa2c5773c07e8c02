#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <string>

namespace quobi {

// Caches downloaded bodies in memory. If the cache is full, the least recently used bodies are removed. Must be used on
// one thread only.
class LruBodyCache {
public:
    using Body = std::shared_ptr<const std::string>;

    explicit LruBodyCache(std::size_t maxBytes) : maxBytes_(maxBytes) {}

    Body find(const std::string& key, std::uint64_t now);  // null if the body is missing or has expired
    // Adds the body, unless it is larger than the whole cache. An earlier body with the same key is not replaced, even
    // if it has expired.
    void add(const std::string& key, Body body, std::uint64_t expiry);
    void remove(const std::string& key);

private:
    struct Entry {
        Body body;
        std::uint64_t expiry;
        std::uint64_t lastUseNumber;
    };

    const std::size_t maxBytes_;
    std::size_t totalBytes_ = 0;
    std::uint64_t useCount_ = 0;
    std::map<std::string, Entry> entries_;
};

}  // namespace quobi
