/*
 * Keeps bodies within a byte limit. Each hit and each insertion takes the next number of one
 * counter, so the entry with the lowest number is the least recently used.
 */
#include "platform/web/lru_body_cache.h"

#include <algorithm>

namespace quobi {

LruBodyCache::Body LruBodyCache::find(const std::string& key, std::uint64_t now) {
    const auto found = entries_.find(key);
    if (found == entries_.end() || now >= found->second.expiry) return nullptr;
    found->second.lastUseNumber = ++useCount_;
    return found->second.body;
}

void LruBodyCache::add(const std::string& key, Body body, std::uint64_t expiry) {
    if (body->size() > maxBytes_ || entries_.contains(key)) return;
    // Ends at the latest with an empty cache, because the body alone fits. With a limit of 10 and
    // bodies of 6 and 3, a new body of 5 only displaces the 6 if that is the older one.
    while (totalBytes_ + body->size() > maxBytes_) {
        remove(std::ranges::min_element(entries_, {}, [](const auto& entry) {
                   return entry.second.lastUseNumber;
               })->first);
    }
    totalBytes_ += body->size();
    entries_.emplace(key, Entry{std::move(body), expiry, ++useCount_});
}

void LruBodyCache::remove(const std::string& key) {
    // extract() hands the entry over, so its size can still be read.
    if (const auto removed = entries_.extract(key)) totalBytes_ -= removed.mapped().body->size();
}

}  // namespace quobi
