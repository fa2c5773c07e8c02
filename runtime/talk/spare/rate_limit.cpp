#include "talk/spare/rate_limit.h"

#include <cstdint>
#include <deque>
#include <map>
#include <mutex>

#include "talk/clock.h"

namespace talk_base {

bool VerifyRateLimit(const std::string& name, int max_count, int per_seconds) {
    static std::mutex mutex;
    static std::map<std::string, std::deque<std::uint64_t>> calls;

    const std::lock_guard lock(mutex);
    const std::uint64_t now = Time();
    std::deque<std::uint64_t>& times = calls[name];
    while (!times.empty() && now - times.front() >= static_cast<std::uint64_t>(per_seconds) * 1000) times.pop_front();
    times.push_back(now);
    return times.size() <= static_cast<std::size_t>(max_count);
}

}  // namespace talk_base
