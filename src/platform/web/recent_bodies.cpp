/*
 * Orders entries by a counter instead of the clock: find() and add() give an entry the next
 * number, and the lowest number is evicted first.
 */
#include "platform/web/recent_bodies.h"

#include <algorithm>

namespace quobi {

RecentBodies::Body RecentBodies::find(const std::string& key, std::uint64_t now) {
    const auto found = entries_.find(key);
    if (found == entries_.end() || now >= found->second.expiry) return nullptr;
    found->second.lastUse = ++uses_;
    return found->second.body;
}

void RecentBodies::add(const std::string& key, Body body, std::uint64_t expiry) {
    if (body->size() > budget_ || entries_.contains(key)) return;
    // With a budget of 100 and 90 in use, a body of 30 evicts entries until at most 70 remain.
    while (size_ + body->size() > budget_) {
        remove(std::ranges::min_element(entries_, {}, [](const auto& entry) { return entry.second.lastUse; })->first);
    }
    size_ += body->size();
    entries_.emplace(key, Entry{std::move(body), expiry, ++uses_});
}

void RecentBodies::remove(const std::string& key) {
    if (const auto removed = entries_.extract(key)) size_ -= removed.mapped().body->size();
}

}  // namespace quobi
