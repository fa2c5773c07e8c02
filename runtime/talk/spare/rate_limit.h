#pragma once

#include <string>

namespace talk_base {

// Counts this call under the name, and says whether there were at most `max_count` within the last `per_seconds`.
// One count for the whole process, from any thread.
bool VerifyRateLimit(const std::string& name, int max_count, int per_seconds);

}  // namespace talk_base
