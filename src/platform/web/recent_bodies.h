#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <string>

namespace quobi {

// Downloaded bodies in memory, each good until its time. Beyond the budget, those that were not asked for the longest
// are let go. For one thread.
class RecentBodies {
public:
    using Body = std::shared_ptr<const std::string>;

    explicit RecentBodies(std::size_t budget) : budget_(budget) {}

    Body find(const std::string& key, std::uint64_t now);  // null unless it is there and still good
    // What is known of the key stays as it is. A body that is larger than the budget is not taken.
    void add(const std::string& key, Body body, std::uint64_t expiry);
    void remove(const std::string& key);

private:
    struct Entry {
        Body body;
        std::uint64_t expiry;
        std::uint64_t lastUse;
    };

    const std::size_t budget_;  // bytes
    std::size_t size_ = 0;
    std::uint64_t uses_ = 0;
    std::map<std::string, Entry> entries_;
};

}  // namespace quobi
