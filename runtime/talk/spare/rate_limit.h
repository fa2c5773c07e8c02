#pragma once

#include <string>

namespace talk_base {

// Counts the calls with this name in the whole process. Returns whether there were at most `max_count` calls within the
// last `per_seconds`, including this one. May be called from any thread.
bool VerifyRateLimit(const std::string& name, int max_count, int per_seconds);

}  // namespace talk_base
